/** How native SOL is named by those who deal with it. Plain constants: no Solana library is needed here. */

/** Stands for native SOL in token records, balances and portfolios, ours and the backend's. */
export const NATIVE_SOL_MINT = 'So11111111111111111111111111111111111111111';
/** The token program's mint for SOL that is held as a token. */
export const WRAPPED_SOL_MINT = 'So11111111111111111111111111111111111111112';
/** The bridge's name for native SOL: the system program's address. */
export const RELAY_NATIVE_SOL = '11111111111111111111111111111111';

export const SOL_SYMBOL = 'SOL';
export const SOL_DECIMALS = 9;
export const SOL_MINTS: readonly string[] = [NATIVE_SOL_MINT, WRAPPED_SOL_MINT];

type Address = string | null | undefined;

export const isNativeSolMint = (address: Address): boolean => address === NATIVE_SOL_MINT;
export const isWrappedSol = (address: Address): boolean => address === WRAPPED_SOL_MINT;
export const isAnySolMint = (address: Address): boolean => isNativeSolMint(address) || isWrappedSol(address);
export const isSolToken = isAnySolMint;

/** The address under which the bridge knows a Solana token. Wrapped SOL is a token of its own there. */
export const toRelaySolAddress = (address: string): string =>
  isNativeSolMint(address) ? RELAY_NATIVE_SOL : address;

/** Swap routes know SOL by its wrapped mint only. */
export const normalizeToWrappedSol = (address: string): string =>
  isNativeSolMint(address) ? WRAPPED_SOL_MINT : address;
