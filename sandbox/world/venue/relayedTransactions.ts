import {
  concatHex,
  decodeFunctionData,
  encodeFunctionData,
  type Hex,
  keccak256,
  numberToHex,
  parseAbi,
  stringToHex,
} from 'viem';
import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { deploy } from '../chains/evm/contracts.ts';
import type { VenueCall } from './safeTransactions.ts';
import { walletNonce } from './venueWallet.ts';

/**
 * A transaction of a wallet that the venue made for an email address. A relay sends it and pays for it: the wallet's owner
 * signs the hash of all that the relay may do, as a message.
 */

/** Has each of its wallets do what the wallet's owner wants. */
const PROXY_FACTORY = '0xaB45c5A4B0c941a2F231C04C3f49182e1A254052';
const RELAY_HUB = '0xD216153c06E857cD7f72665E0aF1d7D82172F494';
const RELAY: Hex = `0x${digest('venue relay').slice(0, 40)}`;

const PROXY_ABI = parseAbi([
  'struct Call { uint8 typeCode; address to; uint256 value; bytes data; }',
  'function proxy(Call[] calls) payable returns (bytes[] returnValues)',
]);
/** Any other is a delegated call. */
const PLAIN_CALL = 1;

export function relayedTransactionOf(from: Hex, calls: readonly VenueCall[], nonce: number) {
  const typed = calls.map(({ target, value, data }) => ({
    typeCode: PLAIN_CALL,
    to: target,
    value: BigInt(value),
    data,
  }));
  return {
    from,
    to: PROXY_FACTORY,
    data: encodeFunctionData({ abi: PROXY_ABI, args: [typed] }),
    transactionFee: '0',
    gasPrice: '0',
    gasLimit: '500000',
    nonce: String(nonce),
    relayHub: RELAY_HUB,
    relay: RELAY,
  } as const;
}

export type RelayedTransaction = ReturnType<typeof relayedTransactionOf>;

const word = (value: string) => numberToHex(BigInt(value), { size: 32 });

export const hashRelayedTransaction = (terms: RelayedTransaction): Hex =>
  keccak256(
    concatHex([
      stringToHex('rlx:'),
      terms.from,
      terms.to,
      terms.data,
      word(terms.transactionFee),
      word(terms.gasPrice),
      word(terms.gasLimit),
      word(terms.nonce),
      terms.relayHub,
      terms.relay,
    ]),
  );

const HUB_ABI = parseAbi(['function getNonce(address from) view returns (uint256)']);

/** The relays' contract. It counts the transactions of each owner. */
export const deployRelayHub = (sandbox: Sandbox): void =>
  deploy(sandbox, 'polygon', RELAY_HUB, ({ data }) => {
    const [owner] = decodeFunctionData({ abi: HUB_ABI, data }).args;
    return numberToHex(walletNonce(sandbox, owner), { size: 32 });
  });
