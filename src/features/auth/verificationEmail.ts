// The address that waits for its verification letter to be answered, so that nobody types it twice. Never stored.

let address: string | null = null;

export function rememberVerificationEmail(email: string): void {
  address = email.trim() || null;
}

export const peekVerificationEmail = (): string | null => address;

export function clearVerificationEmail(): void {
  address = null;
}
