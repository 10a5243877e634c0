export interface Mail {
  to: string;
  subject: string;
  /** Plain text. The outbox page makes the links in it clickable. */
  text: string;
  sentAt: string;
}

/** The emails that a real server would send, newest first. They can be read at /outbox. */
export function createOutbox() {
  const mails: Mail[] = [];
  return {
    send(mail: Omit<Mail, 'sentAt'>, now: number): void {
      mails.unshift({ ...mail, sentAt: new Date(now).toISOString() });
    },
    list: (): readonly Mail[] => mails,
  };
}

export type Outbox = ReturnType<typeof createOutbox>;
