/**
 * What has come since the last time, and is whole. `known` remembers what was there. Older messages, which
 * come above all that are known, are only there to be read.
 */
export function findNewMessages<Message extends { id: string }>(
  messages: readonly Message[],
  known: Set<string>,
  isWhole: (message: Message) => boolean,
): Message[] {
  const first = messages.findIndex(({ id }) => known.has(id));
  const arrived = messages.filter((message) => !known.has(message.id) && isWhole(message));
  for (const { id } of arrived) known.add(id);
  return first < 0 ? [] : arrived.filter((message) => messages.indexOf(message) > first);
}
