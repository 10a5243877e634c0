/** The handlers of the back button, oldest first: the page's own, then those of open sheets and menus. */
export const backHandlers: (() => boolean)[] = [];

/** The newest handler is called first. If it returns true, the others are not called. */
export const pressBack = (): boolean => [...backHandlers].reverse().some((handler) => handler());

let listener = () => {};

/** Calls the function whenever something has opened that the back button closes. */
export const onOpened = (next: () => void): void => {
  listener = next;
};

export const reportOpened = (): void => listener();
