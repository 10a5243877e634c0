import { useState } from 'react';
import { normalizeEntry } from '@/core/contract/typedText';
import { getCurrentUserId } from '@/core/services';
import { useDraftField } from '@/features/me/useDraftField';
import { Failure, Field } from '@/ui/form';
import { LATIN_CODE_FIELD } from '@/ui/form/fieldPresets';
import { useSingleAction } from '@/ui/form/useSingleAction';
import { useIsVisible } from '@/ui/hooks';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { showToast } from '@/ui/toastStore';
import { type Redemption, redeemRewardToken } from './redeem';
import { WalletCard } from './WalletCard';

export function RedeemCard() {
  const { text, change, send } = useDraftField('redemptionCode');
  const [last, setLast] = useState<(Redemption & { token: string }) | null>(null);
  const { pending, run } = useSingleAction();
  const isVisible = useIsVisible();
  const token = normalizeEntry(text);

  const submit = () =>
    run(async () => {
      if (!token) return;
      const redemption = await redeemRewardToken(token, send);
      setLast({ ...redemption, token });
      if (!isVisible() && getCurrentUserId()) showToast(redemption.message);
    });
  // A rejection is about the code that was sent, not about a corrected one.
  const shown = last?.outcome === 'rejected' && last.token !== token ? null : last;

  return (
    <WalletCard>
      <Text role="headline">兑换奖励积分</Text>
      <Field
        label="奖励兑换码"
        preset={LATIN_CODE_FIELD}
        placeholder="输入一次性兑换码"
        value={text}
        onChangeText={change}
        onSubmit={submit}
      />
      {/* The message is next to the field, because below the button it could be off the screen. */}
      {shown?.outcome === 'redeemed' ? (
        <Text role="caption" accessibilityRole="alert" accessibilityLiveRegion="polite">
          {shown.message}
        </Text>
      ) : (
        <Failure>{shown?.message ?? null}</Failure>
      )}
      <ActionButton
        label="兑换"
        busy={pending && '兑换中…'}
        accessibilityLabel="兑换奖励积分"
        disabled={!token}
        onPress={submit}
      />
    </WalletCard>
  );
}
