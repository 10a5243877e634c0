import { useEffect, useState } from 'react';
import { ErrorState, LoadingState } from '@/ui/state';

export const MEMBER_PREPARE_TIMEOUT_MS = 12_000;

interface Props {
  onRetry?: () => void;
  timeoutMs?: number;
}

/** Shown while a members-only video is being prepared. After `timeoutMs`, it offers a retry. */
export function MemberPreparingState({ onRetry, timeoutMs = MEMBER_PREPARE_TIMEOUT_MS }: Props) {
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    if (isLate) return;
    const timer = setTimeout(() => setIsLate(true), timeoutMs);
    return () => clearTimeout(timer);
  }, [isLate, timeoutMs]);

  if (!isLate) return <LoadingState label="准备播放" rows={1} />;
  const retry = () => {
    setIsLate(false);
    onRetry?.();
  };
  return <ErrorState title="暂不可播" hint="没有拿到这一集的播放授权。" onRetry={retry} />;
}
