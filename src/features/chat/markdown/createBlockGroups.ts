import type { SafeMarkdownBlock } from './safeMarkdown';

/** The number of blocks that are rendered together. */
const GROUP_SIZE = 12;

/**
 * Divides the blocks of a text that grows into groups. A group whose blocks have not changed stays the same object, so
 * that it does not render again.
 */
export function createBlockGroups(): (
  blocks: readonly SafeMarkdownBlock[],
) => readonly SafeMarkdownBlock[][] {
  let groups: SafeMarkdownBlock[][] = [];
  return (blocks) => {
    const next: SafeMarkdownBlock[][] = [];
    for (let start = 0; start < blocks.length; start += GROUP_SIZE) {
      const group = blocks.slice(start, start + GROUP_SIZE);
      const before = groups[next.length];
      const isSame =
        before?.length === group.length && group.every((block, index) => block === before[index]);
      next.push(isSame ? before : group);
    }
    groups = next;
    return groups;
  };
}
