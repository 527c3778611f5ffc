/** The order of the secp256k1 group. */
export const SECP256K1_ORDER = 0xfffffffffffffffffffffffffffffffebaaedce6af48a03bbfd25e8cd0364141n;
const HALF_ORDER = SECP256K1_ORDER / 2n;

/**
 * Of the two valid forms of a signature, chains accept only the one with the low s. Its recovery id is the
 * other one: `flipped` says when to swap it.
 */
export function toLowS(s: bigint): { s: bigint; flipped: boolean } {
  return s > HALF_ORDER ? { s: SECP256K1_ORDER - s, flipped: true } : { s, flipped: false };
}
