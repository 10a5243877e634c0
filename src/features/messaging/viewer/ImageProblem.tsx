import { ImageOffIcon, WarningIcon } from '@/ui/primitives/icons';
import type { MessageImagePageState } from './createImageResidency';
import { PageError } from './PageError';
import type { Strip } from './StripPage';

interface ImageProblemProps {
  status: MessageImagePageState['status'] | undefined;
  strip: Strip;
  slot: number;
  isOffscreen: boolean;
  onRetry: () => void;
  /** Opens the image in another app. */
  onShare: () => void;
}

/** Says why an image cannot be shown, if so, and offers what the user can do. */
export function ImageProblem({ status, onRetry, onShare, ...place }: ImageProblemProps) {
  if (status === 'failed') {
    return (
      <PageError
        {...place}
        icon={WarningIcon}
        tone="danger"
        text="图片加载失败"
        action={{ text: '重试', label: '重试加载图片', onPress: onRetry }}
      />
    );
  }
  if (status === 'cannot-decode') {
    return (
      <PageError
        {...place}
        icon={ImageOffIcon}
        tone="secondary"
        text="图片太大或已损坏，这里无法显示"
        action={{ text: '用其他应用打开', label: '用其他应用打开图片', onPress: onShare }}
      />
    );
  }
  return null;
}
