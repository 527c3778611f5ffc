import {
  decodeFunctionData,
  encodeAbiParameters,
  encodeEventTopics,
  encodeFunctionResult,
  erc20Abi,
  type Hex,
} from 'viem';
import type { Sandbox } from '../../../sandbox.ts';
import { balanceOf, storageOf, transfer } from '../ledger.ts';
import { type ChainToken, tokenAt } from '../tokens.ts';
import { type Contract, type Frame, Revert } from './contracts.ts';

const UNLIMITED = 2n ** 256n - 1n;

const slotOf = (chain: string, token: string, owner: string, spender: string) =>
  `${chain}/allowance/${token}/${owner}/${spender}`.toLowerCase();

const allowanceSlot = ({ network, to }: Frame, owner: string, spender: string) =>
  slotOf(network.name, to, owner, spender);

/** As if the owner had approved the spender for so much. */
export function setAllowance(
  sandbox: Sandbox,
  token: ChainToken,
  owner: string,
  spender: string,
  amount: bigint,
): void {
  storageOf(sandbox).set(slotOf(token.chain, token.asset, owner, spender), String(amount));
}

export const approveUnlimited = (sandbox: Sandbox, token: ChainToken, owner: string, spender: string): void =>
  setAllowance(sandbox, token, owner, spender, UNLIMITED);

/** How much of a token its owner has approved for a spender. */
export const allowanceFor = (sandbox: Sandbox, token: ChainToken, owner: string, spender: string): bigint =>
  BigInt(storageOf(sandbox).get(slotOf(token.chain, token.asset, owner, spender)) ?? 0);

const allowanceOf = (frame: Frame, owner: string, spender: string) =>
  BigInt(storageOf(frame.sandbox).get(allowanceSlot(frame, owner, spender)) ?? 0);

function move(frame: Frame, from: Hex, to: Hex, amount: bigint): void {
  const { sandbox, network } = frame;
  if (BigInt(to) === 0n) throw new Revert('ERC20: transfer to the zero address');
  // An account that has none of the token yet costs a new place in its storage.
  frame.spendGas(balanceOf(sandbox, network.name, to, frame.to) === 0n ? 29_000n : 11_900n);
  if (!transfer(sandbox, { chain: network.name, asset: frame.to, from, to, amount })) {
    throw new Revert('ERC20: transfer amount exceeds balance');
  }
  const topics = encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer', args: { from, to } });
  frame.log(topics as Hex[], encodeAbiParameters([{ type: 'uint256' }], [amount]));
}

/** Every token of the token list, at its own address. */
export const erc20: Contract = (frame) => {
  const { sandbox, network, from } = frame;
  const token = tokenAt(network.name, frame.to);
  if (!token || frame.value > 0n) throw new Revert('');
  frame.spendGas(2_500n);
  const call = readCall(frame.data);
  const sender = from as Hex;
  switch (call.functionName) {
    case 'name':
    case 'symbol':
      return encodeFunctionResult({
        abi: erc20Abi,
        functionName: call.functionName,
        result: token[call.functionName],
      });
    case 'decimals':
      return encodeFunctionResult({ abi: erc20Abi, functionName: 'decimals', result: token.decimals });
    case 'totalSupply':
      return word(10n ** 27n);
    case 'balanceOf':
      return word(balanceOf(sandbox, network.name, call.args[0], frame.to));
    case 'allowance':
      return word(allowanceOf(frame, ...call.args));
    case 'transfer':
      move(frame, sender, ...call.args);
      return word(1n);
    case 'approve': {
      const [spender, amount] = call.args;
      frame.spendGas(22_000n);
      storageOf(sandbox).set(allowanceSlot(frame, from, spender), String(amount));
      const args = { owner: sender, spender };
      const topics = encodeEventTopics({ abi: erc20Abi, eventName: 'Approval', args });
      frame.log(topics as Hex[], encodeAbiParameters([{ type: 'uint256' }], [amount]));
      return word(1n);
    }
    case 'transferFrom': {
      const [owner, to, amount] = call.args;
      const allowed = allowanceOf(frame, owner, from);
      if (allowed < amount) throw new Revert('ERC20: insufficient allowance');
      if (allowed !== UNLIMITED) {
        storageOf(sandbox).set(allowanceSlot(frame, owner, from), String(allowed - amount));
      }
      frame.spendGas(5_000n);
      move(frame, owner, to, amount);
      return word(1n);
    }
  }
};

const word = (value: bigint): Hex => encodeAbiParameters([{ type: 'uint256' }], [value]);

function readCall(data: Hex) {
  try {
    return decodeFunctionData({ abi: erc20Abi, data });
  } catch {
    throw new Revert('');
  }
}
