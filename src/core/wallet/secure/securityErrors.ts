import { PinLockedError, PinRequiredError, PinValidationError } from '../credentials/credentialErrors';

export class MPCPinRequiredError extends Error {
  override name = 'MPCPinRequiredError';
  constructor() {
    super('MPC wallet PIN required. Please unlock your wallet.');
  }
}

/** Why the wallet did not do it, in words for the person. */
export function resolveSecurityError(error: unknown): string {
  if (error instanceof MPCPinRequiredError) return 'Please unlock your wallet first';
  if (error instanceof PinRequiredError) return 'PIN authentication required';
  if (error instanceof PinValidationError) {
    const { attemptsRemaining } = error;
    return attemptsRemaining >= 0 ? `Invalid PIN. ${attemptsRemaining} attempts remaining.` : 'Invalid PIN.';
  }
  if (error instanceof PinLockedError) {
    const seconds = Math.ceil((error.unlockAt - Date.now()) / 1000);
    return seconds > 0
      ? `PIN entry locked. Try again in ${seconds} seconds.`
      : 'PIN entry temporarily locked.';
  }
  return (error instanceof Error && error.message) || 'Secure operation failed';
}
