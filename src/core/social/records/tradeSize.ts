import { translate } from '@/core/translate';
import { formatNumber } from '@/platform/formats';

/** What a trade or a position tells of its size. Its owner decides whether others see amounts or only ranges. */
export interface TradeSize {
  /** Amounts may be shown only when it is "exact". */
  sizeVisibility: string;
  exactSizeUsd?: number;
  sizeBucket?: string;
}

interface TradePayout extends TradeSize {
  exactPayoutUsd?: number;
  payoutBucket?: string;
}

const dollars = (amount: number): string => `$${formatNumber(amount, { maximumFractionDigits: 2 })}`;

/** The range that an amount is told in when the amount itself is hidden. */
export function formatSocialSizeBucket(amountUsd: unknown): string {
  if (typeof amountUsd !== 'number' || !Number.isFinite(amountUsd) || amountUsd <= 0) return 'Hidden';
  if (amountUsd < 100) return '<$100';
  if (amountUsd < 1000) return '$100-1k';
  return amountUsd < 10_000 ? '$1k-10k' : '$10k+';
}

export function getVisibleTradeSize({ sizeVisibility, exactSizeUsd, sizeBucket }: TradeSize): string {
  if (sizeVisibility === 'exact' && exactSizeUsd !== undefined) return dollars(exactSizeUsd);
  return describeBucket(sizeBucket || formatSocialSizeBucket(exactSizeUsd));
}

export function getVisiblePayout({ sizeVisibility, exactPayoutUsd, payoutBucket }: TradePayout): string {
  if (sizeVisibility === 'exact' && exactPayoutUsd !== undefined) return dollars(exactPayoutUsd);
  return payoutBucket && payoutBucket !== 'Hidden' ? payoutBucket : translate('social.size.hidden', 'Hidden');
}

function describeBucket(bucket: string): string {
  if (bucket === 'Hidden') return translate('social.size.hidden', 'Hidden');
  const [, ceiling] = /^<\s*(\$.*)$/.exec(bucket) ?? [];
  return ceiling ? translate('social.size.under', 'Under {{amount}}', { amount: ceiling }) : bucket;
}

/** Takes the exact amounts off a trade whose owner hides them. */
export function redactTradeCard<Card extends TradePayout>(card: Card): Card {
  if (card.sizeVisibility === 'exact') return card;
  const { exactSizeUsd: _, exactPayoutUsd: __, ...shown } = card;
  return shown as Card;
}
