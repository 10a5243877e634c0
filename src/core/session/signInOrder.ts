/**
 * Decides which sign-in counts when several run at the same time: the one that the user has started last. A sign-out
 * cancels all those that have started before it.
 */
export function createSignInOrder() {
  let latestAction = 0;
  /** Sign-ins whose tokens have not arrived yet, in the order in which they have started. */
  const pending = new Set<symbol>();

  const follow = () => {
    const action = latestAction;
    return () => latestAction === action;
  };

  return {
    /**
     * Call this when a sign-in has its tokens, and when a sign-out starts. Returns a function that returns false as
     * soon as this has been called again.
     */
    begin(): () => boolean {
      latestAction += 1;
      return follow();
    },

    /**
     * Calls `apply` with the tokens, or returns false when a newer sign-in or a sign-out has started meanwhile. `apply`
     * has to call `begin` at once, because the tokens of an older sign-in may arrive at the same moment.
     */
    async signIn<Tokens>(
      fetch: () => Promise<Tokens>,
      apply: (tokens: Tokens) => Promise<boolean>,
    ): Promise<boolean> {
      const signIn = Symbol();
      const isUnchanged = follow();
      pending.add(signIn);
      try {
        const tokens = await fetch();
        return isUnchanged() && [...pending].at(-1) === signIn ? apply(tokens) : false;
      } finally {
        pending.delete(signIn);
      }
    },
  };
}
