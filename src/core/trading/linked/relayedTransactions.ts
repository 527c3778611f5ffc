import type { Hex } from 'viem';
import { isNonceAhead } from '@/core/chains/venue/safeTransactions';
import { isConversionFor, type ReviewedCalls } from '@/core/chains/venue/walletReviews';
import type { UnknownRecord } from '@/core/records';
import { deviceHome } from '@/core/stores/homes';
import { Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';

// A relay sends what the wallets do that the venue has made for email addresses. Their owner signs the hash of all that the
// relay may do: a call by the rules of the Gas Station Network, version 1.

/** Has each of its wallets do what the wallet's owner wants. */
const PROXY_FACTORY = '0xaB45c5A4B0c941a2F231C04C3f49182e1A254052';
const PROXY_ABI = [
  {
    type: 'function',
    name: 'proxy',
    inputs: [
      {
        name: 'calls',
        type: 'tuple[]',
        components: [
          { name: 'typeCode', type: 'uint8' },
          { name: 'to', type: 'address' },
          { name: 'value', type: 'uint256' },
          { name: 'data', type: 'bytes' },
        ],
      },
    ],
    outputs: [{ name: 'returnValues', type: 'bytes[]' }],
    stateMutability: 'payable',
  },
] as const;
/** Any other lends somebody the wallet's rights. */
const PLAIN_CALL = 1;

const TERMS_TOLD = 'nuvra.linked.relayed-terms.v1';

/** Whether such terms have ever come to this device. From then on, whoever leaves them out has a reason to. */
export const areTermsTold = (): boolean => deviceHome.fast.getItem(TERMS_TOLD) !== null;

/**
 * For the hash of what a relay may do for `owner`. `told` is what the backend says of it. What the relay costs is paid by the
 * venue, whatever is told of that.
 */
export const reviewRelayedHash = (
  { subject, wallet, compare }: ReviewedCalls,
  owner: string | undefined,
  told: UnknownRecord,
) =>
  new Review<string | Uint8Array>(subject, async (message) => {
    const { decodeFunctionData, toHex } = await import('viem/utils');
    if (typeof message === 'string' || toHex(message) !== (await hashOf(told))) {
      return ['the hash of another transaction'];
    }
    deviceHome.fast.setItem(TERMS_TOLD, '1');
    const { from, to, data, nonce, relayHub } = told as Record<string, string>;
    const [calls] = decodeFunctionData({ abi: PROXY_ABI, data: data as Hex }).args;
    const plain = calls.map((call) => ({
      ...call,
      value: String(call.value),
      data: call.data.toLowerCase(),
    }));
    const differences = [
      !sameEvmAddress(from, owner) && `a transaction of ${from}`,
      !sameEvmAddress(to, PROXY_FACTORY) && `a call to ${to}`,
      calls.some(({ typeCode }) => typeCode !== PLAIN_CALL) && 'a delegated call',
      // The factory finds the wallet by its owner. What comes to `wallet` may come to somebody else.
      plain.some((call) => isConversionFor(call, wallet)) && `a conversion for ${wallet}`,
      (await isNonceAhead(() => readNonce(relayHub, from), String(nonce))) && `nonce ${nonce}`,
    ].filter((difference) => typeof difference === 'string');
    return differences.length > 0 ? differences : compare(plain);
  });

async function hashOf(told: UnknownRecord): Promise<Hex> {
  const { concatHex, encodePacked, keccak256, stringToHex } = await import('viem/utils');
  const address = (name: string) => encodePacked(['address'], [String(told[name]).toLowerCase() as Hex]);
  const number = (name: string) => encodePacked(['uint256'], [BigInt(String(told[name]))]);
  return keccak256(
    concatHex([
      stringToHex('rlx:'),
      ...['from', 'to'].map(address),
      told.data as Hex,
      ...['transactionFee', 'gasPrice', 'gasLimit', 'nonce'].map(number),
      ...['relayHub', 'relay'].map(address),
    ]),
  );
}

/** How many transactions the relays have sent for somebody. */
async function readNonce(relayHub: string | undefined, owner: string | undefined): Promise<string> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const data = `0x2d0335ab${String(owner).slice(2).padStart(64, '0')}`;
  return String(BigInt(await polygonService.getOwnNode().call({ to: String(relayHub), data })));
}
