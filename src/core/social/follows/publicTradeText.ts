import { t } from '@/core/translate';
import { formatNumber } from '@/platform/formats';
import type { ExternalPolymarketActivity } from '../records/externalActivity';

/** What a wallet did, in one line: "Bought Yes · 12.5 shares at 63¢". */
export function describePublicTrade({ outcome, trade }: ExternalPolymarketActivity): string {
  const words = {
    outcome: outcome.label || t('social.activity.outcome', 'outcome'),
    shares:
      trade.shares === null
        ? t('social.activity.unknownShares', 'unknown shares')
        : t('social.activity.shares', '{{number}} shares', {
            number: formatNumber(trade.shares, { maximumFractionDigits: 2 }),
          }),
    price:
      trade.price === null
        ? t('social.activity.unknownPrice', 'unknown price')
        : `${Math.round(trade.price * 100)}¢`,
  };
  return trade.side === 'BUY'
    ? t('social.activity.bought', 'Bought {{outcome}} · {{shares}} at {{price}}', words)
    : t('social.activity.sold', 'Sold {{outcome}} · {{shares}} at {{price}}', words);
}
