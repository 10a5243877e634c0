import type { Page } from '@playwright/test';

interface Hook {
  memoizedState?: { session?: { logout?: () => Promise<void> } } | null;
  next?: Hook | null;
}

interface DrawnPart {
  memoizedState: Hook | null;
  child: DrawnPart | null;
  sibling: DrawnPart | null;
}

/**
 * Signs out as the settings tab will once it has a button for it, which should then take the place of this: through
 * the session that the app's first component holds.
 */
export const signOut = (page: Page) =>
  page.evaluate(async () => {
    const root = document.querySelector('#root') as unknown as Record<string, DrawnPart>;
    const parts = Object.keys(root)
      .filter((key) => key.startsWith('__reactContainer$'))
      .map((key) => root[key]);
    for (let part = parts.pop(); part; part = parts.pop()) {
      for (let hook = part.memoizedState; hook; hook = hook.next ?? null) {
        const session = hook.memoizedState?.session;
        if (session?.logout) return session.logout();
      }
      if (part.sibling) parts.push(part.sibling);
      if (part.child) parts.push(part.child);
    }
    throw new Error('The app holds no session.');
  });
