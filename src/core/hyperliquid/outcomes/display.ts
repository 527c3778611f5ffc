import { type Translate, translate } from '@/core/translate';
import { formatDateAs, formatNumber } from '@/platform/formats';
import type { Hip4OutcomeIdentity } from './codec';
import {
  getHip4PriceBinaryInfo,
  getHip4PriceBucketInfo,
  type Hip4PriceBinaryInfo,
  type Hip4PriceBucketInfo,
  parseHip4Description,
} from './descriptions';
import { parseHip4ExpiryToDate } from './expiry';
import { type Hip4OutcomeMeta, outcomeIdsOf } from './outcomeMeta';
import { templateIdOf } from './templates';

export interface Hip4OutcomeDisplay {
  eventId: string;
  eventTitle: string;
  outcomeTitle: string;
  sideLabel: string;
  symbol: string;
  name: string;
  description: string | undefined;
  priceBinary: Hip4PriceBinaryInfo | null;
}

/** These read as tickers; the name of a team does not. */
const SHORT_SIDE_LABELS = new Set(['YES', 'NO', 'UP', 'DOWN', 'OVER', 'UNDER']);

/** "BTC > $100,000?" */
export function formatHip4PriceBinaryTitle({
  underlying,
  targetPrice,
}: Pick<Hip4PriceBinaryInfo, 'underlying' | 'targetPrice'>): string {
  const target = Number(targetPrice);
  const isGrouped = Number.isFinite(target) && target >= 1;
  return `${underlying} > $${isGrouped ? formatNumber(target, { maximumFractionDigits: 2 }) : targetPrice}?`;
}

/** How the wallet names shares of one side. Without metadata they are named by their number. */
export function getHip4OutcomeDisplay(
  meta: Hip4OutcomeMeta | null | undefined,
  { outcomeId, sideIndex, side, encoding }: Hip4OutcomeIdentity,
  t: Translate = translate,
): Hip4OutcomeDisplay {
  const outcome = meta?.outcomes.find((listed) => listed.outcome === outcomeId);
  const container = meta?.questions.find((listed) => outcomeIdsOf(listed).includes(outcomeId));
  const priceBinary = getHip4PriceBinaryInfo(outcome?.description);
  const bucket = getHip4PriceBucketInfo(container?.description);
  // A name that only refers to a template is no text for people.
  const isNamed = bucket !== null || templateIdOf(container?.name ?? '') === null;
  const question = isNamed ? container : undefined;

  const sideLabel =
    outcome?.sideSpecs[sideIndex]?.name ||
    (side === 'NO' ? t('hip4.side.no', 'No') : t('hip4.side.yes', 'Yes'));
  const outcomeTitle =
    (bucket && rangeTitle(bucket, outcome?.description, t)) ||
    (priceBinary && formatHip4PriceBinaryTitle(priceBinary)) ||
    outcome?.name ||
    t('hip4.unnamedOutcome', 'Outcome {{number}}', { number: String(encoding) });
  const eventTitle = bucket ? bucketTitle(bucket, t) : question?.name || outcomeTitle;

  return {
    eventId: container ? `question-${container.question}` : `outcome-${outcomeId}`,
    eventTitle,
    outcomeTitle,
    sideLabel,
    symbol: SHORT_SIDE_LABELS.has(sideLabel.toUpperCase()) ? sideLabel.toUpperCase() : sideLabel,
    name: `${eventTitle} · ${question ? `${outcomeTitle} ${sideLabel}` : sideLabel}`,
    description: (!bucket && outcome?.description) || question?.description,
    priceBinary,
  };
}

function rangeTitle(
  { priceThresholds }: Hip4PriceBucketInfo,
  outcomeDescription: string | undefined,
  t: Translate,
): string | null {
  const index = Number(parseHip4Description(outcomeDescription)?.index || Number.NaN);
  if (!Number.isInteger(index) || index < 0) return null;
  const low = priceThresholds[Math.min(index, priceThresholds.length) - 1] ?? '';
  const high = priceThresholds[index] ?? '';
  if (!low) return t('hip4.range.below', 'Below {{high}}', { high });
  if (!high) return t('hip4.range.above', 'Above {{low}}', { low });
  return t('hip4.range.between', '{{low}} to {{high}}', { low, high });
}

function bucketTitle({ underlying, expiry }: Hip4PriceBucketInfo, t: Translate): string {
  const date = parseHip4ExpiryToDate(expiry);
  if (!date) return t('hip4.range.title', '{{underlying}} price range?', { underlying });
  return t('hip4.range.titleWithTime', '{{underlying}} price range on {{when}}?', {
    underlying,
    when: t('hip4.range.when', '{{day}} at {{time}}', {
      day: formatDateAs(date, { month: 'short', day: 'numeric' }),
      time: formatDateAs(date, { hour: 'numeric', minute: '2-digit' }),
    }),
  });
}
