import { useNavigation } from 'expo-router';
import { callServer } from '@/core/callServer';
import { FieldButton } from '@/ui/form';
import { useAction } from '@/ui/form/useAction';
import { describeUnsentError } from '@/ui/state/describeError';
import { showToast } from '@/ui/toastStore';
import { openConversation } from './openConversation';

const FIRST_WORDS = { body: '我需要帮助' };

/** Starts a conversation with the support team. */
export function SupportButton() {
  const { pending, run } = useAction({
    onError: (error) => showToast(describeUnsentError(error) ?? '支持会话创建结果不确定，请回列表核对'),
  });
  const navigation = useNavigation();

  const start = () =>
    run(async (withKey) => {
      const { conversation } = await withKey(FIRST_WORDS, (key) =>
        callServer('createMessagingSupportConversation', { body: FIRST_WORDS, key }),
      );
      if (navigation.isFocused()) openConversation(conversation.ref);
    });

  return <FieldButton label="联系平台支持" disabled={pending} onPress={start} />;
}
