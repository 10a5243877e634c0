/**
 * Returns the messages that have been added at the end since the last call, once they are complete. `known` stores the
 * IDs of all earlier ones. Older messages that were loaded in the meantime are left out.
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
