/** What the field of a name is called that its user is about to choose. */
export const NEW_USERNAME = 'username-new';
