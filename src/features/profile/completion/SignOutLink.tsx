import { useState } from 'react';
import { hasUnsentText } from '@/core/unsent';
import { SignOutDialog } from '@/features/me/SignOutDialog';
import { signOut } from '@/features/me/signOut';
import { TextLink } from '@/ui/form';
import { useSingleAction } from '@/ui/form/useSingleAction';

/** Asks only when the sign-out would delete a text. */
export function SignOutLink() {
  const [isAsking, setIsAsking] = useState(false);
  const { run } = useSingleAction();
  const press = async () => {
    if (await hasUnsentText()) setIsAsking(true);
    else await signOut();
  };
  return (
    <>
      <TextLink label="退出登录" onPress={() => run(press)} />
      <SignOutDialog visible={isAsking} hasUnsentText onClose={() => setIsAsking(false)} />
    </>
  );
}
