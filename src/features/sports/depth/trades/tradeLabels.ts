import { formatTenthCents, MISSING } from '@/core/figures';
import { toMilliseconds } from '@/core/markets/texts/timeTexts';
import { isFiniteNumber } from '@/core/records';
import type { MarketTrade } from '@/core/sdk/predictions/PredictionMarketService';
import type { Translate } from '@/ui/language';
import { formatDepthSize } from '../depthLevels';

/** A trade as the market reports it; any field may be missing. */
export type PanelTrade = Partial<Omit<MarketTrade, 'side'>> & { side?: string };

const WHALE_USD = 1000;

/** Dollars that changed hands; a trade's size is in shares. */
const getValue = ({ size, price }: PanelTrade): number | undefined =>
  isFiniteNumber(size) && isFiniteNumber(price) ? size * price : undefined;

export const isWhale = (trade: PanelTrade): boolean => (getValue(trade) ?? 0) >= WHALE_USD;

export const formatTradePrice = ({ price }: PanelTrade): string => formatTenthCents(price);

/** "$999", "$1.5K". */
export function formatTradeValue(trade: PanelTrade): string {
  const value = getValue(trade);
  return value === undefined ? MISSING : `$${formatDepthSize(value)}`;
}

/** "5m ago"; empty when the trade does not say when it was. */
export function formatTradeAge({ timestamp }: PanelTrade, t: Translate, now: number): string {
  if (!timestamp) return '';
  const s = Math.floor((now - toMilliseconds(timestamp)) / 1000);
  const [m, h, d] = [60, 3600, 86_400].map((unit) => Math.floor(s / unit)) as [number, number, number];
  if (s < 0) return t('sports.time.justNow', 'just now');
  if (s < 60) return t('sports.time.sAgo', '{{s}}s ago', { s });
  if (m < 60) return t('sports.time.mAgo', '{{m}}m ago', { m });
  return h < 24 ? t('sports.time.hAgo', '{{h}}h ago', { h }) : t('sports.time.dAgo', '{{d}}d ago', { d });
}

/** "Lakers · Yes" is the outcome "Lakers" with the tag "Yes". */
export function splitOutcome(outcome: string): { title: string; tag?: string } {
  const [title = outcome, tag, ...more] = outcome.split(' · ');
  return more.length > 0 ? { title: outcome } : { title, tag };
}

/** One order can be filled in several trades at once, which share hash and time. */
export function keyTrades(trades: readonly PanelTrade[]): string[] {
  const seen = new Map<string, number>();
  return trades.map(({ transactionHash, timestamp }, index) => {
    const key = `${transactionHash || index}-${timestamp || index}`;
    const count = (seen.get(key) ?? 0) + 1;
    seen.set(key, count);
    return count > 1 ? `${key}-${count}` : key;
  });
}
