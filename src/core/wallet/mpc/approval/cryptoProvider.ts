/**
 * What the approval keys need of the platform. The slow ones are asynchronous, so that deriving a key from a
 * PIN never freezes the screen.
 */
export interface CryptoProvider {
  randomBytes(length: number): Uint8Array;
  randomUUID(): string;
  pbkdf2Sha256(input: {
    password: Uint8Array;
    salt: Uint8Array;
    iterations: number;
    length: number;
  }): Promise<Uint8Array>;
  /** The ciphertext, followed by its 16-byte tag. */
  encryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
  /** Rejects when the tag does not match. */
  decryptAesGcm(input: { key: Uint8Array; iv: Uint8Array; data: Uint8Array }): Promise<Uint8Array>;
}

let provider: CryptoProvider | undefined;

/** Called once at start-up, before any approval key is used. */
export function setCryptoProvider(platform: CryptoProvider): void {
  provider = platform;
}

export function cryptoFor(
  use: string,
  remedy = ". Call setCryptoProvider() with the platform's own",
): CryptoProvider {
  if (!provider) throw new Error(`${use} not available${remedy}`);
  return provider;
}
