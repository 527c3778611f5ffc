import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { securePolymarketService } from '@/core/chains/venue/securePolymarketService';
import { withAllowance } from '@/core/chains/venue/walletCalls';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';

/** Between USDC.e, which older Polymarket wallets hold, and pUSD, which trading pays in. */

export const POLYMARKET_WRAP_TARGETS = {
  onramp: POLYMARKET_CONTRACTS.COLLATERAL_ONRAMP,
  offramp: POLYMARKET_CONTRACTS.COLLATERAL_OFFRAMP,
  pusd: POLYGON_PUSD_ADDRESS,
  usdce: POLYGON_USDC_ADDRESS,
} as const;

interface WrapRequest {
  sdk: NuvraSDK | null;
  /** The wallet that pays the one token and gets the other. */
  proxyAddress: string;
  /** Base units of 6 decimals. */
  amountRaw: bigint;
}

/** With the outcome "unknown" the conversion may have happened: it is no failure, and nobody may send it again. */
export class WrapError extends Error {
  override name = 'WrapError';
  readonly outcome: 'unknown' | undefined;

  constructor(message: string, outcome?: 'unknown') {
    super(message);
    this.outcome = outcome;
  }
}

/** `wrap(address asset, address to, uint256 amount)` */
export const buildWrapCalldata = (to: string, amount: bigint): string => encodeCall('0x62355638', to, amount);

/** `unwrap(address asset, address to, uint256 amount)` */
export const buildUnwrapCalldata = (to: string, amount: bigint): string =>
  encodeCall('0x8cc7104f', to, amount);

/** Gives the transaction's hash. */
export const wrapUsdceToPusd = (request: WrapRequest): Promise<string> =>
  convert('wrapUsdceToPusd', { from: 'usdce', by: 'onramp' }, buildWrapCalldata, request);

export const unwrapPusdToUsdce = (request: WrapRequest): Promise<string> =>
  convert('unwrapPusdToUsdce', { from: 'pusd', by: 'offramp' }, buildUnwrapCalldata, request);

async function convert(
  name: string,
  { from, by }: Record<'from' | 'by', keyof typeof POLYMARKET_WRAP_TARGETS>,
  buildCalldata: typeof buildWrapCalldata,
  { sdk, proxyAddress, amountRaw }: WrapRequest,
): Promise<string> {
  if (!sdk) throw new Error(`${name}: SDK not ready`);
  if (amountRaw <= 0n) throw new Error(`${name}: amount must be > 0`);
  const call = { to: POLYMARKET_WRAP_TARGETS[by], data: buildCalldata(proxyAddress, amountRaw), value: '0' };
  const paid = { wallet: proxyAddress, token: POLYMARKET_WRAP_TARGETS[from], amount: amountRaw };
  const transactions = await noteOwner().settle(withAllowance(call, paid));
  const isAlone = transactions.length === 1;
  const result = await securePolymarketService.bridgeFromProxy({
    ...(isAlone ? call : { transactions }),
    proxyAddress,
  });
  if (result.success && result.txHash) return result.txHash;
  const noHash = 'Wrap transaction did not return a hash';
  throw result.success
    ? new WrapError(noHash, 'unknown')
    : new WrapError(result.error || noHash, result.outcome);
}

function encodeCall(selector: string, to: string, amount: bigint): string {
  if (!/^0x[\da-f]{40}$/i.test(to)) throw new Error('Invalid recipient address');
  if (BigInt.asUintN(256, amount) !== amount) throw new Error('Invalid amount');
  const words = [BigInt(POLYGON_USDC_ADDRESS), BigInt(to), amount];
  return selector + words.map((word) => word.toString(16).padStart(64, '0')).join('');
}
