import { useEffect, useEffectEvent, useState } from 'react';
import { withDraft } from './withDraft';

interface Composer {
  text: string;
  changeText: (text: string) => void;
  isSending: boolean;
}

/** Takes what was drafted for the composer, and puts it there as soon as nothing is being sent. */
export function useDraftedText({ text, changeText, isSending }: Composer): (draft: string) => void {
  const [arrived, setArrived] = useState<string | null>(null);
  const [latest, setLatest] = useState('');
  const fill = useEffectEvent((draft: string) => {
    changeText(withDraft(text, latest, draft));
    setLatest(draft);
    setArrived(null);
  });
  useEffect(() => {
    if (arrived !== null && !isSending) fill(arrived);
  }, [arrived, isSending]);
  return setArrived;
}
