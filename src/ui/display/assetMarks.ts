import type { ImageSource } from 'expo-image';

/** An image packaged with the app, or a remote one. */
export type MarkSource = number | string | ImageSource;

interface AssetMarks {
  /** The logo of each chain key, and of "usdc". */
  chainLogos: Readonly<Partial<Record<string, MarkSource>>>;
  /** Whether a token address is known to be verified. Answers from memory, at once. */
  isTokenVerified: (address: string) => boolean;
}

let marks: AssetMarks = { chainLogos: {}, isTokenVerified: () => false };

/**
 * The kit draws assets but knows nothing about them: the rooms above tell it, once at start-up and before the first
 * screen.
 */
export function provideAssetMarks(known: AssetMarks): void {
  marks = known;
}

/** The logo of a chain key. There is no fallback: an unknown chain has none. */
export function chainLogo(chainKey: string | undefined): MarkSource | undefined {
  return chainKey === undefined ? undefined : marks.chainLogos[chainKey];
}

export function isMarkedVerified(address: string | undefined): boolean {
  return address ? marks.isTokenVerified(address) : false;
}
