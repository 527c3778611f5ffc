/*
 * Turns the holders listed for a market into a Yes and a No side, and those sides into short lines
 * of text. buildHolderSides comes first: it settles which side an outcome belongs to, fills in
 * missing prices and results, sorts, and takes totals from the response where they exist. The
 * describing functions read nothing but its result. A value that cannot be known stays undefined
 * on the way, so that a partial sum is not shown as a whole one.
 */
import { countOf, formatCompactUsd, formatMarketPrice, formatShares, formatWholeUsd } from '@/core/figures';
import { getHandle } from '@/core/markets/texts/nameTexts';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { MarketHolder, MarketHolders } from '@/core/predictions/discovery/marketDetail';
import { isFiniteNumber } from '@/core/records';
import { t } from '@/ui/language';

/** From this many losing holders on, a side is called underwater. */
export const UNDERWATER_MIN_LOSING = 3;

export interface HolderSide {
  side: 'YES' | 'NO';
  tokenId?: string;
  /** Largest first. */
  holders: readonly MarketHolder[];
  /** Unknown when that of one of them is. */
  topValueUsd: number | undefined;
  /**
   * Both counts leave out holders whose result is unknown or exactly 0 when they are taken from
   * the list, so together they can be less than the number of holders.
   */
  losingCount: number;
  winningCount: number;
}

/**
 * Both sides are there even for an empty response. A side without an entry has no holders and is
 * worth 0, which is a known value and not undefined.
 */
export interface HolderSides {
  yes: HolderSide;
  no: HolderSide;
}

/**
 * Losses go before size: "leans" is told when neither side has enough losing holders to be
 * underwater.
 */
interface BigMoneySummary {
  kind: 'underwater' | 'leans';
  side: 'YES' | 'NO';
  title: string;
  detail: string;
}

const nameOf = ({ side }: HolderSide) => sayOutcome(side, t);

/**
 * A stated value wins over the product: 2,000 shares at 0.5 give 1,000 when no value is stated.
 * Without value and price the result is undefined.
 */
const holderValue = ({ currentValueUsd, currentPrice, shares }: MarketHolder): number | undefined =>
  currentValueUsd ?? (currentPrice === undefined ? undefined : currentPrice * shares);

/** All of them hold the same shares: the price that is told of one is everybody's. */
function atOnePrice(holders: readonly MarketHolder[]): MarketHolder[] {
  // Takes the first usable price in listed order, either stated or worked out: $60 for 100 shares
  // gives 0.6. A holder without a value yields NaN through the default, which the search passes
  // over.
  const price = holders
    .map(({ currentPrice, currentValueUsd = Number.NaN, shares }) => currentPrice ?? currentValueUsd / shares)
    .find(isFiniteNumber);
  return holders.map((holder) => {
    // The shared price fills a gap and does not replace a holder's own price.
    const { shares, avgPrice, totalPnlUsd, currentPrice = price } = holder;
    // A missing result is worked out from the entry price: 200 shares bought at 0.5 and now at 0.6
    // have gained $20. Without an entry price it stays unknown.
    const isPriced = currentPrice !== undefined && avgPrice !== undefined;
    return {
      ...holder,
      currentPrice,
      totalPnlUsd: totalPnlUsd ?? (isPriced ? shares * (currentPrice - avgPrice) : undefined),
    };
  });
}

/**
 * One unknown value makes the whole sum unknown, while an empty list adds up to 0.
 */
function sumOfValues(holders: readonly MarketHolder[]): number | undefined {
  const values = holders.map(holderValue).filter((value) => value !== undefined);
  return values.length < holders.length ? undefined : values.reduce((sum, value) => sum + value, 0);
}

export function buildHolderSides(
  response: MarketHolders | null | undefined,
  { yesTokenId, noTokenId }: { yesTokenId?: string; noTokenId?: string } = {},
): HolderSides {
  const empty = { topValueUsd: 0, losingCount: 0, winningCount: 0 };
  const sides: HolderSides = {
    yes: { side: 'YES', tokenId: yesTokenId, holders: [], ...empty },
    no: { side: 'NO', tokenId: noTokenId, holders: [], ...empty },
  };
  // A matching token id decides before the index does. The index serves when neither id matches,
  // and its default of -1 finds no side, so such an outcome is skipped.
  const sideOf = (tokenId: string, outcomeIndex = -1) => {
    if (yesTokenId && tokenId === yesTokenId) return 'yes';
    if (noTokenId && tokenId === noTokenId) return 'no';
    return (['yes', 'no'] as const)[outcomeIndex];
  };
  for (const { tokenId, outcomeIndex, holders: listed } of response?.outcomes ?? []) {
    const key = sideOf(tokenId, outcomeIndex);
    if (!key) continue;
    // Sorts the new array from atOnePrice, so the response keeps its order. Unknown values count
    // as 0 here and go to the end.
    const holders = atOnePrice(listed).sort((a, b) => (holderValue(b) ?? 0) - (holderValue(a) ?? 0));
    const totals = response?.totals.find((entry) => entry.tokenId === tokenId);
    // Drops unknown results, so such holders count neither as losing nor as winning.
    const pnls = holders.flatMap(({ totalPnlUsd }) => totalPnlUsd ?? []);
    // Replaces the side as a whole: of two outcomes that map to one side, the later stands.
    sides[key] = {
      side: sides[key].side,
      tokenId,
      holders,
      topValueUsd: totals?.topValueUsd ?? sumOfValues(holders),
      losingCount: totals?.losingCount ?? pnls.filter((pnl) => pnl < 0).length,
      winningCount: totals?.winningCount ?? pnls.filter((pnl) => pnl > 0).length,
    };
  }
  return sides;
}

/** "32–45¢": what the side's holders paid. */
function entryRange({ holders }: HolderSide): string | undefined {
  const prices = holders.flatMap(({ avgPrice }) =>
    isFiniteNumber(avgPrice) && avgPrice > 0 ? avgPrice : [],
  );
  // Needed before the next step, because Math.min of no numbers is Infinity.
  if (prices.length === 0) return undefined;
  // Compares the formatted texts, so prices that look the same give one figure. Otherwise the
  // first loses its sign: "32¢" and "45¢" become "32–45¢".
  const [low, high] = [formatMarketPrice(Math.min(...prices)), formatMarketPrice(Math.max(...prices))];
  return low === high ? low : `${low.replace('¢', '')}–${high}`;
}

/** What the largest holders have in common, in one line; none when nobody can say. */
export function getBigMoneySummary({ yes, no }: HolderSides): BigMoneySummary | undefined {
  const mostListed = Math.max(yes.holders.length, no.holders.length);
  if (mostListed === 0) return undefined;
  // Yes is looked at first, so it is the side named when both have enough losing holders, even if
  // No has more.
  const underwater = [yes, no].find(({ losingCount }) => losingCount >= UNDERWATER_MIN_LOSING);
  if (underwater) {
    const range = entryRange(underwater);
    const losing = t('market.holders.topLosing', '{{losing}} of the top {{total}} are losing', {
      losing: underwater.losingCount,
      total: underwater.holders.length,
    });
    return {
      kind: 'underwater',
      side: underwater.side,
      title: t('market.holders.underwater', 'Big {{side}} holders are underwater', {
        side: nameOf(underwater),
      }),
      detail: range
        ? `${losing} · ${t('market.holders.entry', 'avg entry {{price}}', { price: range })}`
        : losing,
    };
  }
  if (yes.topValueUsd === undefined || no.topValueUsd === undefined) return undefined;
  // An equal value goes to Yes, since No must be worth more to lead.
  const [lead, other] = no.topValueUsd > yes.topValueUsd ? [no, yes] : [yes, no];
  const worth = (side: HolderSide) => `${formatCompactUsd(side.topValueUsd)} ${nameOf(side)}`;
  return {
    kind: 'leans',
    side: lead.side,
    title: t('market.holders.leans', 'Big money leans {{side}}', { side: nameOf(lead) }),
    detail: t('market.holders.topWorth', 'Top {{total}}: {{more}} vs {{less}}', {
      total: mostListed,
      more: worth(lead),
      less: worth(other),
    }),
  };
}

/** "Yes $12.3K · 3 of 5 losing". */
export function describeHolderSide(side: HolderSide): string {
  const { holders, losingCount, winningCount, topValueUsd } = side;
  const worth = `${nameOf(side)} ${formatCompactUsd(topValueUsd)}`;
  // Nobody knows how they stand.
  if (losingCount + winningCount === 0) return worth;
  const total = holders.length;
  // A tie is told as losing.
  const standing =
    losingCount >= winningCount
      ? t('market.holders.losing', '{{losing}} of {{total}} losing', { losing: losingCount, total })
      : t('market.holders.winning', '{{winning}} of {{total}} winning', { winning: winningCount, total });
  return `${worth} · ${standing}`;
}

/** The Yes part of the money that the largest holders have in the market. */
export function getHolderShare({ yes, no }: HolderSides): number | undefined {
  if (yes.topValueUsd === undefined || no.topValueUsd === undefined) return undefined;
  const sum = yes.topValueUsd + no.topValueUsd;
  // With 6,000 on Yes and 2,000 on No the share is 0.75. Two sides worth 0 have no share, as 0 / 0
  // would be NaN.
  return sum > 0 ? yes.topValueUsd / sum : undefined;
}

export function describeHolder(holder: MarketHolder) {
  // The shown text and not the raw number decides on the singular, so whatever is formatted as "1"
  // reads "1 share".
  const shares = formatShares(holder.shares);
  return {
    name: getHandle(holder),
    detail: isFiniteNumber(holder.avgPrice)
      ? t('prediction.positionRow.ownedAt', {
          count: countOf(shares),
          shares,
          price: formatMarketPrice(holder.avgPrice),
          defaultValue_one: '{{shares}} share · avg {{price}}',
          defaultValue_other: '{{shares}} shares · avg {{price}}',
        })
      : shares === '1'
        ? t('common.oneShare', '1 share')
        : t('assistant.trade.shareCount', '{{shares}} shares', { shares }),
    amount: formatWholeUsd(holderValue(holder)),
    pnl: holder.totalPnlUsd,
  };
}
