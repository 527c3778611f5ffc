import { getOptionalWalletOnlyEvmService } from '@/core/chains/evm/EvmWalletOnlyService';
import { isEvmCompatibleChain } from '@/core/chains/walletOnlyChains';
import { getEvmService } from '@/core/wallet/secure/evmServices';

/** Speaks to one of the EVM chains that the wallet sends on; nothing for any other chain. */
export const findEvmService = (chain: string) =>
  getOptionalWalletOnlyEvmService(chain) ?? (isEvmCompatibleChain(chain) ? getEvmService(chain) : null);
