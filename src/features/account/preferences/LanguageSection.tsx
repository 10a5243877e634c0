import { StyleSheet, View } from 'react-native';
import { languageName, SUPPORTED_LANGUAGES } from '@/core/contract/languages';
import { useFlag } from '@/core/services';
import { ButtonFace, Pressable44, Text } from '@/ui/primitives';
import { SettingsGroup, ValueRow } from '@/ui/settings';
import { ActionButton } from '@/ui/state';
import { radius, spacing } from '@/ui/theme';

const WITH_AI = {
  label: '回复语言',
  none: '未设置',
  hint: '决定 AI 用哪种语言回复',
  languages: SUPPORTED_LANGUAGES,
  note: '账号语言偏好支持 18 种语言并跨设备同步；清除后回到未设置。现有界面词典覆盖 English、简体中文与繁體中文，其他语言按同一解析链安全回退。同一偏好也决定电子书书架取哪个语言版本。',
};
const FOR_EBOOKS = {
  label: '内容语言',
  none: '跟随设备',
  hint: '决定电子书书架取哪个语言版本',
  languages: ['zh-Hans', 'zh-Hant', 'en'],
  note: '电子书目前有简体中文、繁體中文与 English 三个版本；这里选哪个，书架就取哪个，并跨设备同步。清除后跟随设备语言。App 界面文案暂只有中文。',
};

interface LanguageSectionProps {
  /** The code of the saved language. */
  language: string | null;
  choose: (language: string | null) => void;
}

export function LanguageSection({ language, choose }: LanguageSectionProps) {
  const { label, none, hint, languages, note } = useFlag('ai_features') ? WITH_AI : FOR_EBOOKS;
  return (
    <>
      <SettingsGroup title="语言">
        <ValueRow label={label} value={language ? languageName(language) : none} hint={hint} />
      </SettingsGroup>
      <View style={{ paddingHorizontal: spacing.pageMargin, gap: spacing[3] }}>
        <View accessibilityRole="radiogroup" accessibilityLabel={label} style={styles.languages}>
          {languages.map((code) => (
            <Language
              key={code}
              name={languageName(code)}
              isChosen={code === language}
              onPress={() => choose(code)}
            />
          ))}
        </View>
        <ActionButton variant="quiet" label="清除语言偏好" onPress={() => choose(null)} />
        <Text role="micro" tone="tertiary">
          {note}
        </Text>
      </View>
    </>
  );
}

interface LanguageProps {
  name: string;
  isChosen: boolean;
  onPress: () => void;
}

const Language = ({ name, isChosen, onPress }: LanguageProps) => (
  <Pressable44
    accessibilityRole="radio"
    accessibilityLabel={name}
    aria-checked={isChosen}
    hitSlop={TOUCH_SLOP}
    onPress={onPress}
    style={{ borderRadius: radius.button }}
  >
    <ButtonFace
      label={name}
      fill={isChosen ? 'primary.fill' : 'quiet.fill'}
      tone={isChosen ? 'inverse' : 'primary'}
      hairline={!isChosen}
    />
  </Pressable44>
);

/** Extends each touch area into the gap between two rows of buttons. */
const TOUCH_SLOP = { top: spacing[1], bottom: spacing[1] };

const styles = StyleSheet.create({
  languages: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing[2] },
});
