import { decodeFunctionData, encodeFunctionData, erc20Abi, type Hex, parseAbi } from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { type Contract, deploy, type Frame, Revert } from '../chains/evm/contracts.ts';
import { mint } from '../chains/ledger.ts';
import { tokenBySymbol } from '../chains/tokens.ts';
import { hasHabit } from '../money/habits.ts';
import type { VenueCall } from './safeTransactions.ts';

const ONRAMP = '0x93070a847efEf7F70739046A929D47a521F5B8ee';
const OFFRAMP = '0x2957922Eb93258b93368531d39fAcCA3B4dC5854';

const ABI = parseAbi([
  'function wrap(address asset, address to, uint256 amount)',
  'function unwrap(address asset, address to, uint256 amount)',
  'function transferFrom(address from, address to, uint256 amount)',
]);

const dollar = tokenBySymbol('polygon', 'USDC.e').asset;
const cash = tokenBySymbol('polygon', 'pUSD').asset;

function readCall(data: Hex, name: 'wrap' | 'unwrap') {
  const { functionName, args } = decodeFunctionData({ abi: ABI, data });
  const [asset, to, amount] = args;
  if (functionName !== name || asset.toLowerCase() !== dollar) throw new Revert('UnsupportedAsset');
  return { to, amount };
}

/** Takes what the sender has approved of a token. */
function take({ from, to: self, call }: Frame, token: string, amount: bigint): void {
  const args = [from as Hex, self as Hex, amount] as const;
  call({ to: token, value: 0n, data: encodeFunctionData({ abi: ABI, functionName: 'transferFrom', args }) });
}

/** Takes the dollars that the sender has approved, and gives as much venue cash. */
const onramp: Contract = (frame) => {
  const { to, amount } = readCall(frame.data, 'wrap');
  take(frame, dollar, amount);
  mint(frame.sandbox, 'polygon', to, cash, amount);
  return '0x';
};

/** Takes the venue cash that the sender has approved, and gives as many dollars. */
const offramp: Contract = (frame) => {
  const { sandbox, to: self, spendGas } = frame;
  const { to, amount } = readCall(frame.data, 'unwrap');
  spendGas(40_000n);
  take(frame, cash, amount);
  mint(sandbox, 'polygon', self, cash, -amount);
  mint(sandbox, 'polygon', to, dollar, amount);
  return '0x';
};

interface CashPayment {
  wallet: string;
  to: string;
  amount: bigint;
  /** Names the payment, also in the next run. */
  id: string;
}

/** The calls by which cash leaves a wallet. Some receivers take only dollars: the wallet's cash becomes those before. */
export function payCash(sandbox: Sandbox, { wallet, to, amount, id }: CashPayment): VenueCall[] {
  const callOf = (target: string, data: Hex): VenueCall => ({ target: target as Hex, value: '0', data });
  const tokenCall = (functionName: 'approve' | 'transfer', other: string) =>
    encodeFunctionData({ abi: erc20Abi, functionName, args: [other as Hex, amount] });
  if (!hasHabit(sandbox, 'cash-leaves-as-dollars', id)) {
    return [callOf(cash, tokenCall('transfer', to))];
  }
  const unwrap = [dollar as Hex, wallet as Hex, amount] as const;
  return [
    callOf(cash, tokenCall('approve', OFFRAMP)),
    callOf(OFFRAMP, encodeFunctionData({ abi: ABI, functionName: 'unwrap', args: unwrap })),
    callOf(dollar, tokenCall('transfer', to)),
  ];
}

export function deployCollateral(sandbox: Sandbox): void {
  deploy(sandbox, 'polygon', ONRAMP, onramp);
  deploy(sandbox, 'polygon', OFFRAMP, offramp);
}
