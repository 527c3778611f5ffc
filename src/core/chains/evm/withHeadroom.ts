/** A fifth more gas than estimated: between estimate and block, a contract's work may grow. */
export const withHeadroom = (estimate: bigint): bigint => (estimate * 120n) / 100n;
