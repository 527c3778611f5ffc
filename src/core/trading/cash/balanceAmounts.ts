import type { QueryClient } from '@tanstack/react-query';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import { isRecord } from '@/core/records';
import { unifiedSetupQueryKeys } from '../setup/setupQueryKeys';

/** What the Polymarket wallet holds, in dollars and in base units. */
export interface PolymarketBalanceBreakdown {
  pusd: string;
  /** The older dollar, which must be wrapped before it can trade. Missing while nobody could look. */
  usdce?: string;
  /** The pUSD that no open order has reserved. */
  tradeable: string;
  pusdRaw: string;
  usdceRaw?: string;
  tradeableRaw: string;
}

export interface UnifiedTradingBalance {
  /** The trading cash in dollars, whichever token it is. */
  cash: string;
  bnb: string | null;
  bnbPriceUsdt: number;
  polymarket?: PolymarketBalanceBreakdown;
}

export const formatSixDecimals = (amount: bigint): string =>
  formatRawAmount(amount, POLYGON_STABLECOIN_DECIMALS);

function readInteger(value: unknown): bigint | undefined {
  if (typeof value === 'bigint') return value;
  if (typeof value === 'number') return Number.isFinite(value) ? BigInt(Math.trunc(value)) : undefined;
  return typeof value === 'string' && /^\d+$/.test(value.trim()) ? BigInt(value.trim()) : undefined;
}

/** Decimal text in base units; further digits are cut off. */
export function readDecimal(text: string, decimals: number): bigint | undefined {
  const match = /^(\d+)(?:\.(\d+))?$/.exec(text.trim());
  if (!match) return undefined;
  const [, whole = '', fraction = ''] = match;
  return BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}

/** Base units from `raw`, or else from the decimal text; 0 when neither can be read. */
export function parseRawBalance(raw: unknown, formatted: unknown, decimals: number): bigint {
  return readInteger(raw) ?? (typeof formatted === 'string' ? readDecimal(formatted, decimals) : 0n) ?? 0n;
}

/** A balance answer in base units of 6 decimals, whatever decimals it came in. */
export function parseSdkProxyPusdRaw(answer: unknown): bigint | undefined {
  if (!isRecord(answer)) return undefined;
  const { balance, balanceFormatted: formatted, decimals } = answer;
  const units = readInteger(balance);
  if (units === undefined) {
    const isReadable = typeof formatted === 'string' || typeof formatted === 'number';
    return isReadable ? readDecimal(String(formatted), POLYGON_STABLECOIN_DECIMALS) : undefined;
  }
  const isScale = typeof decimals === 'number' && Number.isInteger(decimals) && decimals >= 0;
  return (
    (units * 10n ** BigInt(POLYGON_STABLECOIN_DECIMALS)) /
    10n ** BigInt(isScale ? decimals : POLYGON_STABLECOIN_DECIMALS)
  );
}

/** The balance that the screens last read for this wallet. */
export function readCachedPolymarketBalance(
  cache: Pick<QueryClient, 'getQueryData'>,
  walletAddress: string,
): { pusdRaw: bigint; usdceRaw: bigint | undefined; tradeableRaw: bigint } | undefined {
  const key = unifiedSetupQueryKeys.balance('polymarket', walletAddress);
  const cached = cache.getQueryData<UnifiedTradingBalance>(key)?.polymarket;
  if (!cached) return undefined;
  const read = (name: 'pusd' | 'usdce' | 'tradeable') =>
    parseSdkProxyPusdRaw({ balance: cached[`${name}Raw`], balanceFormatted: cached[name] });
  const pusdRaw = read('pusd');
  if (pusdRaw === undefined) return undefined;
  return { pusdRaw, usdceRaw: read('usdce'), tradeableRaw: read('tradeable') ?? pusdRaw };
}

/** For display and the minimum balance only: the BNB's worth is an estimate. */
export function getUnifiedBalance({ cash, bnb, bnbPriceUsdt }: UnifiedTradingBalance): string {
  const coins = Number(bnb ?? 0);
  return coins > 0 && bnbPriceUsdt > 0 ? (Number(cash) + coins * bnbPriceUsdt).toFixed(2) : cash;
}
