import { number, record } from '../read';
import type { DomainOperations } from '../serverOperations';

export const inboxOperations = {
  getInboxSummary: { answer: record({ unreadThreads: number }) },
} satisfies DomainOperations;
