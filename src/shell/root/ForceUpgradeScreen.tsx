import { useEffect } from 'react';
import { services } from '@/core/services';
import { useUpgradeRequired } from '@/core/session/gatewayStore';
import { useIsForeground } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useTheme } from '@/ui/theme';
import { FullPageNotice } from './FullPageNotice';

/** The user cannot leave this screen, because the server no longer supports this version. */
export function ForceUpgradeScreen() {
  const minimumVersion = useUpgradeRequired()?.minimumVersion;
  const isSeen = useIsForeground();
  useEffect(() => {
    // Pause the music: this screen has no controls for it.
    if (isSeen) services().audio.pause();
  }, [isSeen]);
  return (
    <FullPageNotice theme={useTheme()}>
      <Text role="title1" align="center">
        请更新应用
      </Text>
      <Text tone="secondary" align="center">
        {minimumVersion
          ? `当前版本过低，需要 ${minimumVersion} 或更高版本才能继续使用。`
          : '当前版本过低，请前往商店更新后继续使用。'}
      </Text>
      <ActionButton
        label="去商店更新"
        onPress={() =>
          services()
            .platform.links.openStoreListing()
            .catch(() => {})
        }
      />
    </FullPageNotice>
  );
}
