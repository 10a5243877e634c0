import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { DEFAULT_LANDING } from '@/core/navigation';
import { returnTo } from '@/shell/returnTo';

/** An address without a path leads to the first tab. */
export function BootstrapRedirect() {
  useFocusEffect(useCallback(() => returnTo(DEFAULT_LANDING), []));
  return null;
}
