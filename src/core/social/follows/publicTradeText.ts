import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { translate } from '@/core/translate';
import { formatNumber } from '@/platform/formats';
import type { ExternalPolymarketActivity } from '../records/externalActivity';

/** What a wallet did, in one line: "Bought Yes · 12.5 shares at 63¢". */
export function describePublicTrade({ outcome, trade }: ExternalPolymarketActivity): string {
  const number = formatNumber(trade.shares ?? 0, { maximumFractionDigits: 2 });
  const words = {
    outcome: outcome.label ? sayOutcome(outcome.label) : translate('social.activity.outcome', 'outcome'),
    shares:
      trade.shares === null
        ? translate('social.activity.unknownShares', 'unknown shares')
        : number === '1'
          ? translate('common.oneShare', '1 share')
          : translate('social.activity.shares', '{{number}} shares', { number }),
    price:
      trade.price === null
        ? translate('social.activity.unknownPrice', 'unknown price')
        : `${Math.round(trade.price * 100)}¢`,
  };
  return trade.side === 'BUY'
    ? translate('social.activity.bought', 'Bought {{outcome}} · {{shares}} at {{price}}', words)
    : translate('social.activity.sold', 'Sold {{outcome}} · {{shares}} at {{price}}', words);
}
