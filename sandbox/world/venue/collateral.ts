import { decodeFunctionData, type Hex, parseAbi } from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { type Contract, deploy, Revert } from '../chains/evm/contracts.ts';
import { approveUnlimited } from '../chains/evm/erc20.ts';
import { mint, transfer } from '../chains/ledger.ts';
import { tokenBySymbol } from '../chains/tokens.ts';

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

/** Takes the dollars that the sender has approved, and gives as much venue cash. */
const onramp: Contract = ({ sandbox, data, from, to: self, call }) => {
  const { to, amount } = readCall(data, 'wrap');
  const word = (value: string | bigint) => BigInt(value).toString(16).padStart(64, '0');
  call({ to: dollar, value: 0n, data: `0x23b872dd${word(from)}${word(self)}${word(amount)}` });
  mint(sandbox, 'polygon', to, cash, amount);
  return '0x';
};

/** Takes venue cash from the sender, and gives as many dollars. */
const offramp: Contract = ({ sandbox, data, from, to: self, spendGas }) => {
  const { to, amount } = readCall(data, 'unwrap');
  spendGas(40_000n);
  const isPaid = transfer(sandbox, { chain: 'polygon', asset: cash, from, to: self, amount });
  if (!isPaid) throw new Revert('ERC20: transfer amount exceeds balance');
  mint(sandbox, 'polygon', self, cash, -amount);
  mint(sandbox, 'polygon', to, dollar, amount);
  return '0x';
};

/** Lets the onramp take the wallet's dollars: one of the approvals of a trading account. */
export function allowWrapping(sandbox: Sandbox, wallet: string): void {
  approveUnlimited(sandbox, tokenBySymbol('polygon', 'USDC.e'), wallet, ONRAMP);
}

export function deployCollateral(sandbox: Sandbox): void {
  deploy(sandbox, 'polygon', ONRAMP, onramp);
  deploy(sandbox, 'polygon', OFFRAMP, offramp);
}
