import { Icon, Pressable44 } from '@/ui/primitives';
import { CaptionsIcon, CaptionsOffIcon } from '@/ui/primitives/icons';
import { spacing } from '@/ui/theme';
import { SymbolDisc } from '../SymbolDisc';
import { touchTargetBox, touchTargetOffset } from '../stageGeometry';
import { type CaptionLanguage, captionLabel } from './captions';

const SIZE = 32;

interface CaptionChipProps {
  language: CaptionLanguage | null;
  onPress: () => void;
  /** Distances of the visible chip from the edges of the stage. */
  top?: number;
  right?: number;
  testID?: string;
}

/** Switches to the next caption language, or turns the captions off. */
export function CaptionChip({
  language,
  onPress,
  top = spacing[4],
  right = spacing[4],
  testID = 'video-caption-toggle',
}: CaptionChipProps) {
  const offset = touchTargetOffset(SIZE);
  return (
    <Pressable44
      testID={testID}
      accessibilityLabel={`字幕，当前 ${captionLabel(language)}，切换`}
      accessibilityState={{ checked: language !== null }}
      onPress={onPress}
      style={[touchTargetBox(), { position: 'absolute', top: top - offset, right: right - offset }]}
    >
      <SymbolDisc testID={`${testID}-chip`} size={SIZE}>
        <Icon
          icon={language ? CaptionsIcon : CaptionsOffIcon}
          size={22}
          tone={language ? 'primary' : 'secondary'}
        />
      </SymbolDisc>
    </Pressable44>
  );
}
