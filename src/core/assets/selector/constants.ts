/** The native coins, as the token selector and the flows around it read them. */
export {
  isAnySolMint,
  isNativeSolMint,
  isSolToken,
  isWrappedSol,
  NATIVE_SOL_MINT,
  normalizeToWrappedSol,
  RELAY_NATIVE_SOL,
  SOL_DECIMALS,
  SOL_MINTS,
  SOL_SYMBOL,
  toRelaySolAddress,
  WRAPPED_SOL_MINT,
} from '@/core/chains/nativeSol';
export {
  BASE_NATIVE_ETH_ADDRESS,
  getNativeAddress,
  getNativeSymbol,
  isNativeGasToken,
  NATIVE_TOKEN_META,
} from '@/core/chains/nativeTokens';
