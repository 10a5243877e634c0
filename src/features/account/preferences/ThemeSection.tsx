import { SettingsGroup, SwitchRow } from '@/ui/settings';
import { setThemePreference, type ThemePreference, useThemePreference } from '@/ui/theme';

const OPTIONS: [ThemePreference, string][] = [
  ['system', '跟随系统'],
  ['light', '浅色'],
  ['dark', '深色'],
];

export function ThemeSection() {
  const preference = useThemePreference();
  return (
    <SettingsGroup title="外观">
      {OPTIONS.map(([option, label]) => (
        <SwitchRow
          key={option}
          label={label}
          value={preference === option}
          onValueChange={() => setThemePreference(option)}
        />
      ))}
    </SettingsGroup>
  );
}
