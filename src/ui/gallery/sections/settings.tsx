import { useState } from 'react';
import { View } from 'react-native';
import { Surface, Text } from '@/ui/primitives';
import { BellIcon, MoonIcon, WalletIcon } from '@/ui/primitives/icons';
import {
  CopyableIdRow,
  DangerRow,
  DisclosureRow,
  NavRow,
  ProviderBindingRow,
  SettingsGroup,
  SwitchRow,
  ValueRow,
} from '@/ui/settings';
import { useTheme } from '@/ui/theme';
import type { GallerySection } from '../section';

const nothing = () => {};

function Content() {
  const { spacing } = useTheme();
  const [on, setOn] = useState(true);
  const [expanded, setExpanded] = useState(false);
  const badge = (
    <Surface level="surface3.attention" radius="chip" style={{ paddingHorizontal: spacing[2] }}>
      <Text role="micro">新</Text>
    </Surface>
  );
  return (
    <View style={{ gap: spacing[4], marginHorizontal: -spacing.pageMargin }}>
      <SettingsGroup title="打开其他页面">
        <NavRow icon={WalletIcon} label="钱包" value="1,280 点" onPress={nothing} />
        <NavRow icon={BellIcon} label="通知" hint="消息、更新和每日摘要" badge={badge} onPress={nothing} />
        <NavRow label="昵称" value="一个很长很长的昵称会在这里被截断而不会挤走标题" onPress={nothing} />
        <DisclosureRow
          label="高级选项"
          hint="点按展开或收起"
          expanded={expanded}
          onPress={() => setExpanded(!expanded)}
        />
        {expanded ? <ValueRow label="展开的内容" value="在原处打开" /> : null}
      </SettingsGroup>
      <SettingsGroup title="数值">
        <ValueRow label="版本" value="1.0.0 (20260101)" />
        <ValueRow label="登录邮箱" value="a.very.long.address.of.somebody@mail.quillspire.example" />
        <ValueRow fixedTitle label="创建时间" value="2026年1月1日 12:30" />
        <ValueRow
          fixedTitle
          label="运行环境"
          value="一段很长的说明文字，会在自己的列里换行，而不会挤压标题"
        />
        <CopyableIdRow label="用户标识" value="0f8fad5bd9cb469fa16570867728950e" />
      </SettingsGroup>
      <SettingsGroup title="开关">
        <SwitchRow icon={MoonIcon} label="跟随系统" value={on} onValueChange={setOn} />
        <SwitchRow label="推送通知" hint="关闭后不再收到提醒" value={!on} onValueChange={() => setOn(!on)} />
        <SwitchRow label="不可更改（开）" value disabled onValueChange={nothing} />
        <SwitchRow label="不可更改（关）" value={false} disabled onValueChange={nothing} />
      </SettingsGroup>
      <SettingsGroup title="登录方式">
        <ProviderBindingRow provider="Apple" linked pending={false} onPress={nothing} />
        <ProviderBindingRow provider="Google" linked={false} pending={false} onPress={nothing} />
        <ProviderBindingRow provider="Google" linked={false} pending onPress={nothing} />
      </SettingsGroup>
      <SettingsGroup>
        <DangerRow label="退出登录" onPress={nothing} />
        <DangerRow label="删除账号" onPress={nothing} />
      </SettingsGroup>
    </View>
  );
}

export const settings: GallerySection = { title: 'Settings rows', Content };
