export { copyText, systemShowsCopyConfirmation } from './copyText';
export { DangerRow } from './DangerRow';
export { InfoBlock } from './InfoBlock';
export { DisclosureRow, NavRow } from './NavRow';
export { ProviderBindingRow } from './ProviderBindingRow';
export { SettingsGroup } from './SettingsGroup';
export { SwitchRow } from './SwitchRow';
export { shortenTechnicalId } from './shortenTechnicalId';
export { CopyableIdRow, ValueRow } from './ValueRow';
