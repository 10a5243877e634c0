import { pushScreen } from '@/shell/openScreen';
import { CompassIcon, InfoIcon } from '@/ui/primitives/icons';
import { NavRow, SettingsGroup } from '@/ui/settings';
import { openHowToUseGuide } from './howToUseGuide';

export const GuideRow = () => (
  <NavRow icon={CompassIcon} label="使用指南" hint="在浏览器中打开" onPress={openHowToUseGuide} />
);

/** Rows that are also useful without signing in. */
export const HelpRows = () => (
  <SettingsGroup>
    <GuideRow />
    <NavRow icon={InfoIcon} label="帮助与关于" onPress={() => pushScreen('ABOUT')} />
  </SettingsGroup>
);
