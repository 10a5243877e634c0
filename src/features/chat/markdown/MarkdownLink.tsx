import type { Href } from 'expo-router';
import { canonicalProfileAppRoute } from '@/core/navigation/profileUrl';
import { useFlag } from '@/core/services';
import { openWebPage } from '@/shell/links/openWebPage';
import { authorizeExternalLink, openAuthorizedExternalLink } from '@/shell/links/outboundLinks';
import { pushPage } from '@/shell/openScreen';
import { Text } from '@/ui/primitives';

/** Profiles open inside the app. A link that may not be followed is only its words. */
export function MarkdownLink({ label, url }: { label: string; url: string }) {
  const profile = canonicalProfileAppRoute(url);
  const hasProfiles = useFlag('messaging_profile_qr');
  if (profile && hasProfiles) {
    return <LinkText name={`打开私信 ${label}`} label={label} onPress={() => pushPage(profile as Href)} />;
  }
  if (authorizeExternalLink(url).kind === 'block') return label;
  const open = () => openAuthorizedExternalLink(url, (allowed) => openWebPage(allowed, '链接'));
  return <LinkText name={`打开链接 ${label}`} label={label} onPress={open} />;
}

function LinkText({ name, label, onPress }: { name: string; label: string; onPress: () => void }) {
  return (
    <Text tone="link" accessibilityRole="link" accessibilityLabel={name} onPress={onPress}>
      {label}
    </Text>
  );
}
