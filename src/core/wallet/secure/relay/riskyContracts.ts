import { EvmNodeError, type EvmProvider } from '@/core/chains/evm/EvmProvider';
import { getWalletOnlyEvmService } from '@/core/chains/evm/EvmWalletOnlyService';
import { answerOf } from '@/core/chains/solana/askNode';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { getEvmService } from '../evmServices';

/** By the bridge's own number for each chain. */
const SERVICES = {
  56: () => getEvmService(APP_CHAIN.BSC),
  8453: () => getEvmService(APP_CHAIN.BASE),
  4663: () => getEvmService(APP_CHAIN.ROBINHOOD),
  137: () => getEvmService(APP_CHAIN.POLYGON),
  42161: () => getWalletOnlyEvmService(ARBITRUM_CHAIN_KEY),
};

/** Accounts on the venue let these take what they have, once and for all. */
const VENUE = Object.values(POLYMARKET_CONTRACTS).map((contract) => contract.toLowerCase());

/**
 * Which of these contracts could take more from somebody than a payment names: those that keep accounts of what people
 * own, and those that people have allowed to take it before.
 */
export async function findRiskyContracts(
  chainId: number,
  contracts: readonly string[],
  owner: string,
): Promise<Set<string>> {
  const service = SERVICES[chainId as keyof typeof SERVICES]?.();
  if (!service) return new Set();
  const allowed = [...VENUE, service.usualSpender.toLowerCase()];
  const isRisky = await answerOf(
    Promise.all(
      contracts.map(
        async (contract) => allowed.includes(contract) || isToken(service.getOwnNode(), contract, owner),
      ),
    ),
  );
  return new Set(contracts.filter((_, index) => isRisky[index]));
}

/** `balanceOf` of tokens, and of those that count several kinds of them. Neither minds what else it is given. */
const BALANCES = ['0x70a08231', '0x00fdd58e'];

async function isToken(provider: EvmProvider, contract: string, owner: string): Promise<boolean> {
  const account = owner.slice(2).toLowerCase().padStart(64, '0');
  const answers = BALANCES.map(async (selector) => {
    try {
      const data = `${selector}${account}${'0'.repeat(64)}`;
      return (await provider.call({ to: contract, data })).length === 66;
    } catch (error) {
      // A contract without such a function undoes the call. From anything else nobody learns what it is.
      if (error instanceof EvmNodeError && /revert|execution|opcode|gas/i.test(error.message)) return false;
      throw error;
    }
  });
  return (await Promise.all(answers)).includes(true);
}
