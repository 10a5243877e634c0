import { type ReactNode, useState } from 'react';
import { callServer } from '@/core/callServer';
import type { PersonaCopySuggestion } from '@/core/contract/records/personas';
import { isApiError } from '@/core/operations';
import { Failure, FieldButton } from '@/ui/form';
import { useAction } from '@/ui/form/useAction';
import { Surface, Text } from '@/ui/primitives';
import { ActionButton } from '@/ui/state';
import { describeUnsentError, describeValidationError } from '@/ui/state/describeError';
import { spacing } from '@/ui/theme';
import type { PersonaTexts } from './personaDrafts';

interface CopySuggestionsProps {
  /** The current texts of the form, trimmed. */
  texts: PersonaTexts;
  /** Missing for a new persona. */
  personaSlug?: string;
  onAdopt: (description: string) => void;
}

const SHOWN_HINTS = 3;

function describeFailure(error: unknown): string {
  const reason = describeUnsentError(error) ?? describeValidationError(error);
  if (reason) return reason;
  const status = isApiError(error) ? error.status : null;
  if (status === 429) return '建议生成过于频繁，请稍后再试';
  return status === 502 ? '模型暂时无法生成合规建议' : 'AI 文案建议暂不可用';
}

const withoutBlanks = (texts: PersonaTexts): Partial<PersonaTexts> =>
  Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== ''));

/** Lets a model write the persona's description. */
export function CopySuggestions({ texts, personaSlug, onAdopt }: CopySuggestionsProps) {
  const [distilled, setDistilled] = useState<string | null>(null);
  const [suggestion, setSuggestion] = useState<PersonaCopySuggestion | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  const distilling = useAction({
    onError: (error) =>
      setFailure(describeUnsentError(error) ?? describeValidationError(error) ?? 'AI 建议暂不可用'),
  });
  const suggesting = useAction({ onError: (error) => setFailure(describeFailure(error)) });

  const distil = () =>
    distilling.run(async () => {
      setFailure(null);
      const { name, systemPrompt: instructions } = texts;
      const body = name ? { instructions, name } : { instructions };
      setDistilled((await callServer('distillPersonaDescription', { body })).description);
    });

  const suggest = () =>
    suggesting.run(async () => {
      setFailure(null);
      const { suggestions } = await callServer('suggestPersonaCopy', {
        body: {
          fields: ['description', 'inputPlaceholders'],
          locale: 'zh-Hans',
          draft: withoutBlanks(texts),
          personaSlug,
        },
      });
      setSuggestion(suggestions);
    });

  const description = suggestion?.description;
  return (
    <>
      <FieldButton
        label="让 AI 提炼一句话说明"
        busy={distilling.pending && '提炼中…'}
        disabled={!texts.systemPrompt}
        onPress={distil}
      />
      <FieldButton label="让 AI 建议简介与开场白" busy={suggesting.pending && '生成中…'} onPress={suggest} />
      <Failure>{failure}</Failure>
      {distilled && distilled !== texts.description ? (
        <Proposal>
          <Text inLiveRegion role="caption">
            {distilled}
          </Text>
          <ActionButton variant="quiet" label="采用这条说明" onPress={() => onAdopt(distilled)} />
        </Proposal>
      ) : null}
      {suggestion ? (
        <Proposal>
          <Text inLiveRegion role="caption">
            {description || '没有新的简介建议'}
          </Text>
          {description && description !== texts.description ? (
            <ActionButton variant="quiet" label="采用简介建议" onPress={() => onAdopt(description)} />
          ) : null}
          {Object.entries(suggestion.inputPlaceholders)
            .slice(0, SHOWN_HINTS)
            .map(([locale, hint]) => (
              <Text key={locale} role="caption" tone="secondary">
                {hint}
              </Text>
            ))}
        </Proposal>
      ) : null}
    </>
  );
}

const Proposal = ({ children }: { children: ReactNode }) => (
  <Surface
    level="surface3.ai"
    radius="card"
    accessibilityLiveRegion="polite"
    style={{ gap: spacing[2], padding: spacing[3] }}
  >
    {children}
  </Surface>
);
