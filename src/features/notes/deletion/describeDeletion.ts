import { describeUnsentError } from '@/ui/state/describeError';
import type { DeletionOutcome, UndoOutcome } from './deleteNotes';

const countOf = <Item>(items: readonly Item[], fits: (item: Item) => boolean) => items.filter(fits).length;

/** The toast after a deletion. `isSelection`: the notes were selected in the list, so there may be several. */
export function describeDeletion(outcomes: readonly DeletionOutcome[], isSelection: boolean): string {
  const count = (...kinds: DeletionOutcome['kind'][]) =>
    countOf(outcomes, ({ kind }) => kinds.includes(kind));
  const deleted = count('deleted');
  const remaining = count('changed', 'failed');
  const these = isSelection ? '这些' : '这条';
  if (deleted > 0) {
    if (!isSelection) return '已删除';
    return `已删除 ${deleted} 条${remaining > 0 ? `，${remaining} 条未删除` : ''}`;
  }
  if (count('changed') > 0) return `${these}摘录已被改动，请刷新后重试`;
  if (count('restored') > 0) return `${these}摘录已被恢复`;
  const reasons = outcomes.map((outcome) => outcome.kind === 'failed' && describeUnsentError(outcome.error));
  return reasons.find(Boolean) || '删除失败';
}

/** The toast after an undo. */
export function describeUndo(outcomes: readonly UndoOutcome[]): string {
  const restored = countOf(outcomes, (outcome) => outcome === 'restored');
  if (restored === outcomes.length) return '已恢复';
  const failure = outcomes.includes('expired') ? '撤销已过期' : '撤销失败';
  return restored > 0 ? `已恢复 ${restored} 条，其余${failure}` : failure;
}
