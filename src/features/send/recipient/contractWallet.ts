import { readAllowance } from '@/core/chains/evm/abi';
import { OWN_NODE_MS } from '@/core/chains/evm/ownNode';
import { ROBINHOOD_CHAIN_ID } from '@/core/chains/evm/robinhoodChain';
import { POLYMARKET_CHAIN_ID, POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { APP_CHAIN } from '@/core/sdk/chains';
import { findNode } from '@/core/wallet/secure/relay/riskyContracts';
import { waitAtMost } from '@/platform/timeLimit';
import { SEND_EVM_DELIVERY_NETWORKS } from '../deliveryNetworks';

/** A wallet that is a contract. It exists only on the networks on which somebody has made it. */
export interface ContractWallet {
  /** Those on which it stands. */
  networks: readonly string[];
  /** Those on which nobody has found it. One that gave no answer is in neither list. */
  otherNetworks: readonly string[];
  /** It trades on Polymarket, which shows only its own dollars. */
  isVenueAccount: boolean;
}

const NETWORKS = [
  ...SEND_EVM_DELIVERY_NETWORKS.map(({ key, relayChainId }) => ({ key, chainId: relayChainId })),
  { key: APP_CHAIN.ROBINHOOD, chainId: ROBINHOOD_CHAIN_ID },
];

/** Asks each network whether a contract stands at an address; null for an ordinary wallet. Never fails. */
export async function findContractWallet(address: string): Promise<ContractWallet | null> {
  const verdicts = await Promise.all(NETWORKS.map(({ chainId }) => isContractOn(chainId, address)));
  const listThose = (verdict: boolean) =>
    NETWORKS.filter((_, index) => verdicts[index] === verdict).map(({ key }) => key);
  const networks = listThose(true);
  if (networks.length === 0) return null;
  const isVenueAccount = networks.includes(APP_CHAIN.POLYGON) && (await hasApprovedVenue(address));
  return { networks, otherNetworks: listThose(false), isVenueAccount };
}

/** An ordinary wallet has no code, or only names the contract whose code it runs. */
const CODE_OF_ORDINARY = /^0x(ef0100[\da-f]*)?$/i;

async function isContractOn(chainId: number, address: string): Promise<boolean | undefined> {
  const node = findNode(chainId);
  // Ethereum: the app can't ask there. Whoever has such a wallet elsewhere may lack it there, too.
  if (!node) return false;
  const code = await askInTime(node.send('eth_getCode', [address, 'latest']));
  return typeof code === 'string' ? !CODE_OF_ORDINARY.test(code) : undefined;
}

/** Whoever trades there has let its exchange take their cash. */
async function hasApprovedVenue(address: string): Promise<boolean> {
  const { PUSD, CTF_EXCHANGE } = POLYMARKET_CONTRACTS;
  const node = findNode(POLYMARKET_CHAIN_ID);
  const allowed = node && (await askInTime(readAllowance(node, address, PUSD, CTF_EXCHANGE)));
  return (allowed ?? 0n) > 0n;
}

const askInTime = <Answer>(question: Promise<Answer>): Promise<Answer | undefined> =>
  waitAtMost(
    OWN_NODE_MS,
    question.catch(() => undefined),
  );
