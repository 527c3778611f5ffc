/** Why a recovery phrase stayed closed. No imports here: everybody may tell these apart. */
export class PinRequiredError extends Error {
  override name = 'PinRequiredError';
  constructor(message = 'PIN required') {
    super(message);
  }
}

export class PinValidationError extends Error {
  override name = 'PinValidationError';
  /** Wrong PINs left before entry is locked. */
  readonly attemptsRemaining: number;
  constructor(attemptsRemaining: number) {
    super('Invalid PIN');
    this.attemptsRemaining = attemptsRemaining;
  }
}

export class PinLockedError extends Error {
  override name = 'PinLockedError';
  /** When entry opens again, in milliseconds since the epoch. */
  readonly unlockAt: number;
  constructor(unlockAt: number) {
    super('PIN entry temporarily locked');
    this.unlockAt = unlockAt;
  }
}

export class BiometricNotAvailableError extends Error {
  override name = 'BiometricNotAvailableError';
  constructor(message = 'Biometric authentication not available') {
    super(message);
  }
}
