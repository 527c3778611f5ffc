import { formatExactCents, formatSignedUsd, formatUsd, MISSING } from '@/core/figures';
import { getSignTone } from '@/core/markets/texts/priceTexts';
import { formatNumber } from '@/platform/formats';
import type { Translate } from '@/ui/language';
import type { InputActionInfoRow, InputActionNotice } from '../modal/modalConfig';
import type { OrderMode } from '../order/orderControls';
import type { TradeBook } from '../order/useTradeBook';
import type { SalePlan } from './salePlan';

/** What the sell modal says about a sale. */

export interface DescribedSale {
  mode: OrderMode;
  plan: SalePlan;
  book: TradeBook;
  /** All that can be sold. */
  maxShares: number;
}

export const countShares = (count: number, t: Translate): string =>
  t('sheets.predictionSell.shares', {
    count,
    shares: formatNumber(count, { maximumFractionDigits: 2 }),
    defaultValue_one: '{{shares}} share',
    defaultValue_other: '{{shares}} shares',
  });

/** What a market order has sold. The rest of it is dropped. */
export const soldText = (shares: number, isPartial: boolean, t: Translate): string => {
  const sold = countShares(shares, t);
  return isPartial
    ? t('sheets.predictionSell.partlySold', 'Sold {{sold}}. You keep the rest.', { sold })
    : t('sheets.predictionSell.sold', 'Sold {{sold}}', { sold });
};

/** The footer's words: what stands in the way, or else what a slide does. */
export function getActionLabel({ mode, plan, book, maxShares }: DescribedSale, t: Translate): string {
  switch (plan.obstacle) {
    case 'closed':
      return t('market.trade.closed', 'Trading closed');
    case 'no_shares':
      return t('sheets.predictionSell.action.enterShares', 'Enter shares to sell');
    case 'too_many':
      return t('sheets.predictionSell.action.tooMany', 'You only have {{shares}}', {
        shares: countShares(maxShares, t),
      });
    case 'loading':
      return t('sheets.predictionSell.action.loading', 'Getting prices…');
    case 'no_book':
      return t('sheets.predictionSell.action.noBook', 'Prices unavailable');
    case 'no_bid':
      return t('sheets.predictionSell.action.noBid', 'No buyers right now');
    case 'no_price':
      return t('sheets.predictionSell.action.enterPrice', 'Enter a limit price');
    case 'below_minimum':
      return t('sheets.predictionSell.action.minSize', 'Limit orders start at {{shares}}', {
        shares: countShares(book.minOrderSize, t),
      });
    default:
      return mode === 'limit'
        ? t('sheets.predictionSell.action.slideLimit', 'Slide to place limit')
        : t('sheets.predictionSell.action.slide', 'Slide to sell');
  }
}

/** Under those words: what is sold, and for how much. */
export function getActionDetail(
  { mode, plan }: DescribedSale,
  { outcome, shares }: { outcome: string; shares: number },
  t: Translate,
): string | undefined {
  const { obstacle, price, effectiveSellPrice = price } = plan;
  if (obstacle) return undefined;
  return t('hip4.trade.entry', '{{side}}. {{shares}} at {{price}}', {
    side: outcome,
    shares: countShares(shares, t),
    price: mode === 'limit' ? formatExactCents(price) : `≈${formatExactCents(effectiveSellPrice)}`,
  });
}

/** The line under the share count. */
export function getProceedsText({ mode, plan, book }: DescribedSale, t: Translate): string {
  if (plan.estimatedProceeds === undefined) {
    return t('sheets.predictionSell.proceeds.unknown', 'You receive {{amount}}', { amount: MISSING });
  }
  const amount = formatUsd(plan.estimatedProceeds);
  const text =
    mode === 'limit'
      ? t('sheets.predictionSell.proceeds.limit', 'You receive ≈ {{amount}} if filled', { amount })
      : t('sheets.predictionSell.proceeds.market', 'You receive ≈ {{amount}}', { amount });
  // Unless it is known that there is none, a fee may be taken off.
  return book.feeRateBps === 0
    ? text
    : t('sheets.predictionSell.proceeds.beforeFees', '{{text}}, before fees', { text });
}

/** At most one: the risk that has to be accepted, or else the worst that the book shows. */
export function getSaleWarning(sale: DescribedSale, t: Translate): InputActionNotice | null {
  const { mode, plan, book } = sale;
  const bid = formatExactCents(book.bestBid ?? 0);
  const seconds = Math.floor((book.freshness.ageMs ?? 0) / 1000);
  const oldPrices = {
    key: 'stale',
    icon: 'time-outline',
    message: t(
      'sheets.predictionSell.warnings.stale',
      'These prices are {{seconds}} seconds old and may have moved.',
      { seconds },
    ),
  };
  const wideSpread = {
    key: 'spread',
    message: t(
      'sheets.predictionSell.warnings.spread',
      'Buyers offer {{bid}}, sellers ask {{ask}}. A limit order may get you more.',
      {
        bid,
        ask: formatExactCents(book.bestAsk ?? 0),
      },
    ),
  };
  if (plan.risk === 'old_prices') return { ...oldPrices, tone: 'danger' };
  if (plan.risk === 'wide_spread') return { ...wideSpread, tone: 'danger' };
  if (plan.risk === 'few_buyers') {
    const message = t(
      'sheets.predictionSell.warnings.fewBuyers',
      'There are only buyers for {{shares}} near this price. You keep the rest.',
      {
        shares: countShares(plan.matchedShares, t),
      },
    );
    return { key: 'thin', tone: 'warning', icon: 'layers-outline', message };
  }
  if (plan.risk === 'low_limit') {
    const message = t(
      'sheets.predictionSell.warnings.lowLimit',
      'Your price is well below the best bid of {{bid}}.',
      { bid },
    );
    return { key: 'low-limit', tone: 'danger', message };
  }
  if (mode === 'limit' || book.isClosed) return null;
  if (book.hasOrderBook && !book.hasValidBid) {
    const message = t(
      'sheets.predictionSell.warnings.noBuyers',
      'Nobody is buying right now. A limit order waits for a buyer.',
    );
    return { key: 'no-buyers', tone: 'danger', message };
  }
  if (book.isHighSpread) return { ...wideSpread, tone: 'warning' };
  return book.freshness.isStale ? { ...oldPrices, tone: 'warning' } : null;
}

const PNL_TONES = { up: 'success', down: 'danger', neutral: 'neutral' } as const;

export function getSaleRows(
  { mode, plan }: DescribedSale,
  hasEntryPrice: boolean,
  t: Translate,
): InputActionInfoRow[] {
  const { effectiveSellPrice, estimatedPnL, price } = plan;
  const rows: InputActionInfoRow[] = [];
  if (mode === 'market') {
    const value =
      effectiveSellPrice === undefined
        ? MISSING
        : t('sheets.predictionSell.rows.priceRange', '≈ {{average}} · at least {{lowest}}', {
            average: formatExactCents(effectiveSellPrice),
            lowest: formatExactCents(price),
          });
    rows.push({ key: 'price', label: t('sheets.predictionSell.rows.price', 'Price per share'), value });
  }
  if (hasEntryPrice) {
    const sign = getSignTone(estimatedPnL);
    rows.push({
      key: 'pnl',
      label:
        sign === 'down'
          ? t('sheets.predictionSell.rows.loss', 'Estimated loss')
          : t('sheets.predictionSell.rows.profit', 'Estimated profit'),
      value: estimatedPnL === undefined ? MISSING : formatSignedUsd(estimatedPnL),
      tone: PNL_TONES[sign],
    });
  }
  return rows;
}
