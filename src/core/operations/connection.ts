import { backgroundTimers } from '@/core/backgroundTimers';
import {
  isApiError,
  isTransportError,
  TransportError,
  type TransportErrorOptions,
} from '@/core/contract/callErrors';
import { onNetworkChange } from '@/core/reach';

/** The longest wait for the next piece of an answer. However slowly it flows, it may arrive. */
export const MAX_SILENCE_MS = 30_000;

/** How long a line may be silent before it counts as dead, in milliseconds. */
export interface SilenceLimits {
  ms: number;
  /** From the moment at which the phone has another network. */
  onNewNetworkMs?: number;
}

/** The connection of one request, up to the last byte of its answer. */
export interface Line {
  /** Goes with the request. */
  signal: AbortSignal;
  /** Waits for what comes next: not for ever, and not for a caller who has left. Fails with a TransportError. */
  next<Content>(coming: Promise<Content>, about?: TransportErrorOptions): Promise<Content>;
  /** The body of the answer, as it arrives. */
  pieces(response: Response, about?: TransportErrorOptions): AsyncGenerator<Uint8Array, void>;
  text(response: Response, about?: TransportErrorOptions): Promise<string>;
  /** Ends what is still under way. */
  hangUp(): void;
  /** Lets go of the caller's signal. */
  close(): void;
}

/** Left to itself, a phone waits for ever for an answer that has fallen silent. */
export function openConnection(
  caller?: AbortSignal | null,
  patience: SilenceLimits = { ms: MAX_SILENCE_MS },
): Line {
  const controller = new AbortController();
  const { signal } = controller;
  const hangUp = () => controller.abort();
  if (caller?.aborted) hangUp();
  else caller?.addEventListener('abort', hangUp);

  /** Ends the work when nothing has been heard of it for too long. */
  async function listen<Content>(
    work: (hear: () => void) => Promise<Content>,
    about?: TransportErrorOptions,
  ): Promise<Content> {
    let isSilent = false;
    let silence: ReturnType<typeof setTimeout> | undefined;
    const waitFor = (ms: number) => {
      backgroundTimers.clearTimeout(silence);
      silence = backgroundTimers.setTimeout(() => {
        isSilent = true;
        hangUp();
      }, ms);
    };
    const hear = () => waitFor(patience.ms);
    hear();
    const { onNewNetworkMs } = patience;
    const ignoreNetwork =
      onNewNetworkMs === undefined ? undefined : onNetworkChange(() => waitFor(onNewNetworkMs));
    let leave = () => {};
    try {
      return await new Promise<Content>((resolve, reject) => {
        leave = () => reject(signal.reason);
        if (signal.aborted) leave();
        else signal.addEventListener('abort', leave);
        work(hear).then(resolve, reject);
      });
    } catch (cause) {
      const hasEndedItself = !signal.aborted;
      hangUp();
      if (hasEndedItself && (isApiError(cause) || isTransportError(cause))) throw cause;
      const kind = isSilent ? 'timeout' : caller?.aborted ? 'aborted' : 'network';
      throw new TransportError(kind, { ...about, cause });
    } finally {
      backgroundTimers.clearTimeout(silence);
      ignoreNetwork?.();
      // What stayed behind for each piece would be kept until the end of a long answer.
      signal.removeEventListener('abort', leave);
    }
  }

  return {
    signal,
    hangUp,
    close: () => caller?.removeEventListener('abort', hangUp),
    next: (coming, about) => listen(() => coming, about),

    async *pieces(response, about) {
      const reader = response.body?.getReader();
      while (reader) {
        const { done, value } = await listen(() => reader.read(), about);
        if (done) return;
        yield value;
      }
    },

    text: (response, about) =>
      listen(async (hear) => {
        const reader = response.body?.getReader();
        const decoder = new TextDecoder();
        let text = '';
        while (reader) {
          const { done, value } = await reader.read();
          if (done) break;
          hear();
          text += decoder.decode(value, { stream: true });
        }
        return text + decoder.decode();
      }, about),
  };
}
