import { formatChance, formatUsd, MISSING } from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import { translate } from '@/core/translate';
import { clamp } from '../numbers';

/** What the market page makes of prices and chances. */

type MaybeNumber = number | null | undefined;

const unit = (value: number) => clamp(value, 0, 1);

/** The two texts add up to 100%, however each would round alone. */
export function formatBinaryChances(yesProbability: MaybeNumber): { yes: string; no: string } {
  if (!isFiniteNumber(yesProbability)) return { yes: MISSING, no: MISSING };
  const yes = formatChance(yesProbability);
  if (yes === '<1%') return { yes, no: '>99%' };
  if (yes === '>99%') return { yes, no: '<1%' };
  return { yes, no: `${100 - Math.round(unit(yesProbability) * 100)}%` };
}

/** What a buyer pays for each side, by the top of the Yes book; an empty side falls back to the mid price. */
export function getBuyPrices(
  { bestBid, bestAsk }: { bestBid?: MaybeNumber; bestAsk?: MaybeNumber },
  mid: MaybeNumber,
): { yes: number | undefined; no: number | undefined } {
  const fallback = isFiniteNumber(mid) ? unit(mid) : undefined;
  const offered = (price: MaybeNumber) => (isFiniteNumber(price) && price > 0 ? unit(price) : fallback);
  const bid = offered(bestBid);
  return { yes: offered(bestAsk), no: bid === undefined ? undefined : 1 - bid };
}

/** Whole percentage points from the first to the last point of a chart. */
export function getMovePoints(points: readonly { p?: MaybeNumber }[] | null | undefined): number | undefined {
  if (!points || points.length < 2) return undefined;
  const [first, last] = [points[0]?.p, points.at(-1)?.p];
  if (!isFiniteNumber(first) || !isFiniteNumber(last)) return undefined;
  return Math.round((unit(last) - unit(first)) * 100) || 0;
}

export interface MarketMove {
  text: string;
  tone: 'up' | 'down' | 'flat';
}

/** "▲ 3 pts today". */
export function formatMove(
  points: MaybeNumber,
  suffix: string | null = translate('prediction.discovery.outcomes.moveToday', 'today'),
): MarketMove | undefined {
  if (!isFiniteNumber(points)) return undefined;
  const tail = suffix ? ` ${suffix}` : '';
  if (points === 0) return { text: `— ${translate('market.move.flat', 'flat')}${tail}`, tone: 'flat' };
  const number = Math.abs(points);
  const size =
    number === 1
      ? translate('market.move.point', '1 pt')
      : translate('market.move.points', '{{number}} pts', { number });
  return { text: `${points > 0 ? '▲' : '▼'} ${size}${tail}`, tone: points > 0 ? 'up' : 'down' };
}

export function getSignTone(amount: MaybeNumber): 'up' | 'down' | 'neutral' {
  if (!isFiniteNumber(amount) || Math.abs(amount) < 0.005) return 'neutral';
  return amount > 0 ? 'up' : 'down';
}

/** "$10 pays $40.00". */
export function formatPayout(price: MaybeNumber, stake = 10): string | undefined {
  if (!isFiniteNumber(price) || price <= 0 || price > 1) return undefined;
  return translate('hip4.outcome.pays', '{{stake}} pays {{payout}}', {
    stake: `$${stake}`,
    payout: formatUsd(stake / price),
  });
}
