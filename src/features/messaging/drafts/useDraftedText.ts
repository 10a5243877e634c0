import { useEffect, useEffectEvent, useState } from 'react';
import { withDraft } from './withDraft';

export interface DraftTarget {
  text: string;
  changeText: (text: string) => void;
}

/** Puts drafts into the composer. If the user has typed something there, the draft is offered above it instead. */
export function useDraftedText({ text, changeText }: DraftTarget) {
  const [received, setReceived] = useState<string | null>(null);
  const [waiting, setWaiting] = useState<string | null>(null);
  const [latest, setLatest] = useState('');
  function fill(draft: string) {
    changeText(withDraft(text, latest, draft));
    setLatest(draft);
    setWaiting(null);
  }
  const take = useEffectEvent((draft: string) => {
    if (text.trim() === '' || text === latest) fill(draft);
    else setWaiting(draft);
    setReceived(null);
  });
  useEffect(() => {
    if (received !== null) take(received);
  }, [received]);
  return { take: setReceived, waiting, fill, drop: () => setWaiting(null) };
}
