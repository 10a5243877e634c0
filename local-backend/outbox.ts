export interface Mail {
  to: string;
  subject: string;
  /** Plain text; the links in it can be opened from the outbox page. */
  text: string;
  sentAt: string;
}

/** The letters the server would send. They stay here, newest first, and can be read at /outbox. */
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
