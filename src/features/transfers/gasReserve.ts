import { gasService } from '@/core/chains/gasService';
import { isNativeGasToken, type TokenIdentity } from '@/core/chains/nativeTokens';
import { isGaslessEnabled, isProviderGaslessSolanaEnabled } from '@/core/chains/sponsorship/gasless';
import { getWalletOnlyEvmChainConfig, isWalletOnlyNativeToken } from '@/core/chains/walletOnlyChains';
import { parseNumeric } from '@/core/records';
import { APP_CHAIN } from '@/core/sdk/chains';
import { CONVERT_NATIVE_GAS_RESERVE } from './convert/convertSpendable';

type GasOperation = 'swap' | 'bridge' | 'transfer';

const SOLANA_COMPUTE_UNITS: Readonly<Record<GasOperation, number>> = {
  swap: 200_000,
  bridge: 80_000,
  transfer: 10_000,
};
const EVM_GAS_UNITS: Readonly<Record<GasOperation, number>> = {
  swap: 300_000,
  bridge: 120_000,
  transfer: 21_000,
};

/** Fees may rise until the transaction is sent. */
const HEADROOM = 1.3;
/** An account with less than this is closed by the chain. */
const SOLANA_FLOOR = 0.001;
const SOLANA_BASE_FEE = 5000;
const SOLANA_SIGNATURES = 2;

/** The chains whose present fees the backend knows. */
const PRICED_CHAINS: readonly string[] = [APP_CHAIN.BSC, APP_CHAIN.BASE, APP_CHAIN.SOLANA];

/** How much of a chain's own coin must stay in the wallet to pay for the operation, in whole coins. Never fails. */
export async function computeGasReserve(
  token: TokenIdentity,
  operation: GasOperation = 'bridge',
): Promise<number> {
  const chain = token.chainID;
  if (!chain) return 0;
  if (isWalletOnlyNativeToken(token)) return getWalletOnlyEvmChainConfig(chain)?.minGasReserve ?? 0;
  if (!isNativeGasToken(token)) return 0;
  const isSolana = chain === APP_CHAIN.SOLANA;
  if (isSolana && isProviderGaslessSolanaEnabled()) return SOLANA_FLOOR;
  if (isGaslessEnabled(chain)) return 0;
  if (!PRICED_CHAINS.includes(chain)) return Number(CONVERT_NATIVE_GAS_RESERVE[chain] ?? 0);

  const gas = await gasService.getChainGas(chain).catch(() => null);
  if (!gas) return isSolana ? SOLANA_FLOOR : 0;
  const gasPrice = parseNumeric(gas.gasPrice) ?? 0;
  if (!isSolana) return Math.max(0, (gasPrice * EVM_GAS_UNITS[operation] * HEADROOM) / 1e18);
  const priority = (parseNumeric(gas.priorityMedium) ?? 0) * SOLANA_COMPUTE_UNITS[operation];
  const fee = priority + (gasPrice || SOLANA_BASE_FEE) * SOLANA_SIGNATURES;
  return SOLANA_FLOOR + Math.max(0, (fee * HEADROOM) / 1e9);
}
