import { decodeFunctionData, encodeFunctionData, erc20Abi, type Hex, parseAbi } from 'viem';
import { digest } from '../../../api.ts';
import { type Contract, Revert } from './contracts.ts';

/** Where the bridge takes tokens that their owner has approved, on every EVM chain. */
export const DEPOSITORY: Hex = `0x${digest('relay depository').slice(0, 40)}`;

const ABI = parseAbi([
  'function deposit(address token, uint256 amount, address request)',
  'function depositNative(address request) payable',
]);

export const depositCall = (token: string, amount: bigint, request: string): Hex =>
  encodeFunctionData({ abi: ABI, functionName: 'deposit', args: [token as Hex, amount, request as Hex] });

/** Brings the coins that come with it. */
export const depositCoinsCall = (request: string): Hex =>
  encodeFunctionData({ abi: ABI, functionName: 'depositNative', args: [request as Hex] });

/** Takes the caller's tokens or coins to the address of the request that they are for. */
export const depository: Contract = (frame) => {
  const call = decodeFunctionData({ abi: ABI, data: frame.data });
  if (call.functionName === 'depositNative') {
    frame.call({ to: call.args[0], value: frame.value, data: '0x' });
    return '0x';
  }
  if (frame.value > 0n) throw new Revert('');
  const [token, amount, request] = call.args;
  const args = [frame.from as Hex, request, amount] as const;
  frame.call({
    to: token,
    value: 0n,
    data: encodeFunctionData({ abi: erc20Abi, functionName: 'transferFrom', args }),
  });
  return '0x';
};
