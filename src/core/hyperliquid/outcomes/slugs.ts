/** The names under which the exchange's library files the sides' asset ids, so that ours can be checked against them. */
import { getHip4PriceBinaryInfo, getHip4PriceBucketInfo } from './descriptions';
import { expirySlug } from './expiry';
import { TEMPLATE_PREFIX } from './outcomeMeta';

/** "btc-above-100000-yes-mar-15-1400", "eth-price-range-mar-15-1400-3000-to-3500-no" */
export function buildRecurringHip4SdkSlug(
  description: string,
  sideName: string,
  rangeIndex: number,
): string | null {
  const info = getHip4PriceBinaryInfo(description) ?? getHip4PriceBucketInfo(description);
  const date = expirySlug(info?.expiry);
  if (!info || !date) return null;
  if ('targetPrice' in info) {
    return `${info.underlying}-above-${info.targetPrice}-${sideName}-${date}`.toLowerCase();
  }
  if (info.priceThresholds.length !== 2) return null;
  const [low, high] = info.priceThresholds;
  const range = [`below-${low}`, `${low}-to-${high}`][rangeIndex] ?? `above-${high}`;
  return `${info.underlying}-price-range-${date}-${range}-${sideName}`.toLowerCase();
}

export interface Hip4SlugSource {
  outcomeId: number;
  outcomeName?: string | null;
  outcomeDescription?: string | null;
  sideName?: string | null;
  questionName?: string | null;
  questionDescription?: string | null;
  questionNamedOutcomes?: readonly number[] | null;
}

export function getHip4SdkOutcomeSlug(source: Hip4SlugSource): string | null {
  const { outcomeId, outcomeDescription, questionDescription, questionNamedOutcomes } = source;
  const sideName = source.sideName ?? '';
  const names = [source.questionName ?? '', source.outcomeName ?? '', sideName];
  if (names.some((name) => name.startsWith(TEMPLATE_PREFIX))) return null;
  if (outcomeDescription?.includes('class:priceBinary')) {
    return buildRecurringHip4SdkSlug(outcomeDescription, sideName, 0);
  }
  if (!questionDescription?.includes('class:priceBucket')) {
    return names.map(slugify).filter(Boolean).join('-') || null;
  }
  const rangeIndex = questionNamedOutcomes?.indexOf(outcomeId) ?? -1;
  return rangeIndex < 0 ? null : buildRecurringHip4SdkSlug(questionDescription, sideName, rangeIndex);
}

const slugify = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9\s-]/g, '')
    .replace(/[\s-]+/g, '-')
    .replace(/^-|-$/g, '');
