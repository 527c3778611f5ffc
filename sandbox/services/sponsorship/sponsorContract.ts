import {
  type Abi,
  decodeFunctionData,
  encodeAbiParameters,
  encodeFunctionData,
  type Hex,
  hashMessage,
  keccak256,
} from 'viem';
import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { type Contract, deploy, Revert } from '../../world/chains/evm/contracts.ts';
import { type EvmChainName, NETWORKS } from '../../world/chains/evm/networks.ts';
import { signerOf } from '../../world/chains/evm/signatures.ts';
import { storageOf } from '../../world/chains/ledger.ts';

/**
 * The contract that people's accounts run for sponsored transactions. It makes the calls that the account's owner
 * has signed, in the account's name, each signature once. Anybody may pay for that.
 */
export const SPONSOR_CONTRACT: Hex = `0x${digest('sponsor contract').slice(0, 40)}`;

export interface Call {
  to: string;
  data: string;
  value: string;
}

const CALLS = {
  name: 'calls',
  type: 'tuple[]',
  components: [
    { name: 'to', type: 'address' },
    { name: 'value', type: 'uint256' },
    { name: 'data', type: 'bytes' },
  ],
} as const;

const ABI = [
  {
    type: 'function',
    name: 'execute',
    stateMutability: 'payable',
    inputs: [CALLS, { name: 'signature', type: 'bytes' }],
    outputs: [],
  },
] as const satisfies Abi;

const typed = (calls: readonly Call[]) =>
  calls.map(({ to, value, data }) => ({
    to: to.toLowerCase() as Hex,
    value: BigInt(value),
    data: data as Hex,
  }));

const usesSlot = (chain: EvmChainName, account: string) => `${chain}/sponsored/${account.toLowerCase()}`;

/** How many batches the account has signed and run; a signature counts for the next one only. */
export const batchesOf = (sandbox: Sandbox, chain: EvmChainName, account: string): number =>
  Number(storageOf(sandbox).get(usesSlot(chain, account)) ?? 0);

/** The hash under which an account's owner signs a batch of calls. */
export function hashToSign(chain: EvmChainName, account: string, batch: number, calls: readonly Call[]): Hex {
  const content = encodeAbiParameters(
    [{ type: 'uint256' }, { type: 'address' }, { type: 'uint256' }, CALLS],
    [BigInt(NETWORKS[chain].chainId), account.toLowerCase() as Hex, BigInt(batch), typed(calls)],
  );
  return hashMessage({ raw: keccak256(content) });
}

export const encodeExecution = (calls: readonly Call[], signature: Hex): Hex =>
  encodeFunctionData({ abi: ABI, functionName: 'execute', args: [typed(calls), signature] });

const execute: Contract = (frame) => {
  const { sandbox, network, to: account, data } = frame;
  // Plain coins are welcome.
  if (data === '0x') return '0x';
  const [calls, signature] = (() => {
    try {
      return decodeFunctionData({ abi: ABI, data }).args;
    } catch {
      throw new Revert('');
    }
  })();
  const batch = batchesOf(sandbox, network.name, account);
  const plain = calls.map((call) => ({ ...call, value: String(call.value) }));
  const signer = signerOf(hashToSign(network.name, account, batch, plain), signature);
  if (signer?.toLowerCase() !== account.toLowerCase()) throw new Revert('InvalidSignature');
  frame.spendGas(9_000n);
  storageOf(sandbox).set(usesSlot(network.name, account), String(batch + 1));
  for (const call of calls) frame.call(call);
  return '0x';
};

export function deploySponsorContract(sandbox: Sandbox): void {
  for (const { name } of Object.values(NETWORKS)) deploy(sandbox, name, SPONSOR_CONTRACT, execute);
}
