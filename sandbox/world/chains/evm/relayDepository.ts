import { decodeFunctionData, encodeFunctionData, erc20Abi, type Hex, parseAbi } from 'viem';
import { type Contract, Revert } from './contracts.ts';

/** Where the bridge takes dollars that their owner has approved, on every EVM chain. */
export const DEPOSITORY: Hex = '0x4cd00e387622c35bddb9b4c962c136462338bc31';

interface Swappers {
  /** Takes tokens that their owner has approved. */
  approvals: Hex;
  /** Takes coins. */
  router: Hex;
}

/** Where the bridge takes what it has to swap first. Its older contracts stay in use beside the present ones. */
export const SWAPPERS: Readonly<Record<'present' | 'older', Swappers>> = {
  present: {
    approvals: '0x5567954cd026cebfe486062cb75848e0f1c12e58',
    router: '0x0729e2a4716d9f7dd17858d5d504426d228697f7',
  },
  older: {
    approvals: '0xbbbfd134e9b44bfb5123898ba36b01de7ab93d98',
    router: '0xf5042e6ffac5a625d4e7848e0b01373d8eb9e222',
  },
};

export const BRIDGE_CONTRACTS: readonly Hex[] = [
  DEPOSITORY,
  ...Object.values(SWAPPERS).flatMap(({ approvals, router }) => [approvals, router]),
];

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
