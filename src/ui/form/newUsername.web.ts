/** A browser's password manager would keep a "username" in place of the address that people sign in with. */
export const NEW_USERNAME = 'nickname';
