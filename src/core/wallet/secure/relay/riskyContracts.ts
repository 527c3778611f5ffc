import { useAuthStore } from '@/core/auth/authStore';
import { EvmNodeError, type EvmProvider } from '@/core/chains/evm/EvmProvider';
import { getWalletOnlyEvmService } from '@/core/chains/evm/EvmWalletOnlyService';
import { answerOf } from '@/core/chains/solana/askNode';
import { isAgreedTaker } from '@/core/chains/venue/agreedApprovals';
import { isVenueContract } from '@/core/chains/venue/walletReviews';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { getEvmService } from '../evmServices';
import { isRelayContract, RELAY_CONTRACTS } from './relayContracts';

/** By the bridge's own number for each chain. */
const SERVICES = {
  56: () => getEvmService(APP_CHAIN.BSC),
  8453: () => getEvmService(APP_CHAIN.BASE),
  4663: () => getEvmService(APP_CHAIN.ROBINHOOD),
  137: () => getEvmService(APP_CHAIN.POLYGON),
  42161: () => getWalletOnlyEvmService(ARBITRUM_CHAIN_KEY),
};

/** The app's own node of a chain; nothing for what is no EVM chain. */
export const findNode = (chainId: number): EvmProvider | undefined =>
  SERVICES[chainId as keyof typeof SERVICES]?.().getOwnNode();

/** Accounts on the venue let these take what they have, once and for all. */
const isTrustedThere = (contract: string) => isVenueContract(contract) || isAgreedTaker(contract);

/** Chains keep their own contracts at the lowest addresses, and some at the lowest that begin with 42. */
const SYSTEM = /^0x(42)?0{34,}[\da-f]{0,4}$/;

interface Caller {
  payer: string;
  /** They pay with the chain's own coin. What goes to an address without a contract may then name the request. */
  paysCoins: boolean;
}

/**
 * Which of these contracts could take more from somebody than a payment names. Where the build names Relay's, that is
 * every other one.
 */
export async function findRiskyContracts(
  chainId: number,
  contracts: readonly string[],
  { payer, paysCoins }: Caller,
): Promise<Set<string>> {
  const others = contracts.filter((contract) => !isRelayContract(contract));
  const service = SERVICES[chainId as keyof typeof SERVICES]?.();
  if (!service) return new Set(others);
  const node = service.getOwnNode();
  const wallets = listOwnWallets();
  const known = [service.usualSpender.toLowerCase(), ...wallets];
  const isRisky = async (contract: string): Promise<boolean> => {
    if (known.includes(contract) || isTrustedThere(contract) || SYSTEM.test(contract)) return true;
    if (paysCoins && !(await node.hasCode(contract))) return false;
    return RELAY_CONTRACTS.length > 0 || hasPower(node, contract, [payer.toLowerCase(), ...wallets]);
  };
  const verdicts = await answerOf(Promise.all(others.map(isRisky)));
  return new Set(others.filter((_, index) => verdicts[index]));
}

/** Every EVM account that the app knows as the person's own, in small letters. */
function listOwnWallets(): string[] {
  const { user } = useAuthStore.getState();
  const { accounts } = useLinkedPredictionAccountStore.getState();
  const linked = accounts.flatMap((one) => [one.accountAddress, one.signerAddress, one.funderAddress]);
  const own = [user?.bnbWallet, user?.polymarketProxyAddress, user?.polymarketLegacySafeAddress, ...linked];
  return [...new Set(own.flatMap((address) => address?.toLowerCase() || []))];
}

/** `balanceOf` of tokens, and of those that count several kinds of them. Neither minds what else it is given. */
const BALANCES = ['0x70a08231', '0x00fdd58e'];
/** `counterpartGateway()`: such a bridge burns people's tokens without asking them. */
const GATEWAY = '0x2db09c1c';
/** `isOwner(address)` of a Safe, which obeys its owner without a signature. */
const IS_OWNER = '0x2f54bf6e';
/** `owner()` of other wallets. */
const OWNER = '0x8da5cb5b';

/** Whether a contract holds things for one of these accounts, obeys it, or can take its tokens. */
async function hasPower(node: EvmProvider, contract: string, accounts: readonly string[]): Promise<boolean> {
  const words = [...new Set(accounts)].map((account) => account.slice(2).padStart(64, '0'));
  const [first = ''] = words;
  const isAnswered = async (call: string, isTelling = (_word: string) => true) => {
    const answer = await ask(node, contract, call);
    return answer.length === 66 && isTelling(answer.slice(2).toLowerCase());
  };
  const verdicts = await Promise.all([
    ...BALANCES.map((call) => isAnswered(`${call}${first}${'0'.repeat(64)}`)),
    isAnswered(GATEWAY),
    isAnswered(OWNER, (owner) => words.includes(owner)),
    ...words.map((word) => isAnswered(`${IS_OWNER}${word}`, (answer) => BigInt(`0x${answer}`) > 0n)),
  ]);
  return verdicts.includes(true);
}

/** Nothing from a contract without such a function, which undoes the call. */
async function ask(node: EvmProvider, to: string, data: string): Promise<string> {
  try {
    return await node.call({ to, data });
  } catch (error) {
    if (error instanceof EvmNodeError && /revert|execution|opcode|gas/i.test(error.message)) return '';
    // From anything else nobody learns what it is.
    throw error;
  }
}
