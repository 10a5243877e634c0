import { defaultModelOf, useModelMenu } from '@/features/chat/models';
import { Failure, TextArea, TextLink } from '@/ui/form';
import { Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { useRetryUntilLoaded } from '@/ui/state/useRetryUntilLoaded';

interface QuestionFieldProps {
  text: string;
  onChangeText: (text: string) => void;
  onSend: (model: string) => void;
}

/** The send button stays disabled until the list of models has loaded, because a question needs a model. */
export function QuestionField({ text, onChangeText, onSend }: QuestionFieldProps) {
  const menu = useRetryUntilLoaded(useModelMenu());
  const model = defaultModelOf(menu.data);
  return (
    <>
      <TextArea
        label="Study 提问输入框"
        placeholder="输入你的问题"
        value={text}
        onChangeText={onChangeText}
        minHeight={88}
      />
      {model ? null : menu.isFetching || menu.isPaused ? (
        <Text role="caption" tone="secondary">
          正在读取可用模型…
        </Text>
      ) : (
        <>
          <Failure>模型列表暂不可用，无法安全发送。</Failure>
          <TextLink label="重试" onPress={() => menu.refetch()} />
        </>
      )}
      <ActionButton
        label="发送"
        accessibilityLabel="发送 Study 提问"
        disabled={!model || !text.trim()}
        onPress={() => model && onSend(model)}
      />
    </>
  );
}
