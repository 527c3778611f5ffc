import type { Translate } from '@/core/translate';
import {
  identifyPositionRecord,
  type PredictionPositionAccountScope,
  type ScopedPositionRecord,
} from './accountScope';
import type { PolymarketPositionRecord } from './positionRecords';

/** One row of a list of positions, whatever the venue. Money is in dollars, prices run from 0 to 1. */
export interface PredictionPosition {
  id: string;
  platform: 'polymarket' | 'hyperliquid';
  marketId: string;
  question: string;
  outcomeLabel: string;
  stake: number;
  /** What the shares are worth now. */
  potentialPayout: number;
  pnl: number;
  pnlPercent: number;
  /** With these set, the figures above are guesses and must not be shown as facts. */
  valueUnavailable?: boolean;
  costUnavailable?: boolean;
  /** The market's end date. */
  placedAt?: string;
  /** "resolved" can be redeemed, or pays by itself; "pending_redemption" is closed and can't be yet. */
  status: 'open' | 'pending_redemption' | 'resolved';
  tokenId?: string;
  outcomeIndex?: number;
  size?: number;
  curPrice?: number;
  avgPrice?: number;
  icon?: string;
  redeemable?: boolean;
  conditionId?: string;
  negativeRisk?: boolean;
  eventId?: string;
  eventSlug?: string;
  slug?: string;
  predictionAccount?: PredictionPositionAccountScope;
  isSportsMarket?: boolean;
  sportsGameId?: string;

  // Hyperliquid only.
  /** Shares that wait in open sell orders. */
  lockedShares?: number;
  hip4OutcomeId?: number;
  hip4OutcomeSide?: 'YES' | 'NO';
  hip4QuoteAsset?: string;
  hip4YesPrice?: number;
  hip4NoPrice?: number;
  /** YES first. */
  hip4SideNames?: readonly [string, string];
  hip4YesCoin?: string;
  hip4NoCoin?: string;

  // Combos only.
  isCombo?: boolean;
  comboPositionId?: string;
  comboSide?: 'YES' | 'NO';
  /** "OPEN", "PARTIAL", "RESOLVED_WIN", "RESOLVED_PARTIAL" or "RESOLVED_LOSS". */
  comboStatus?: string;
  comboLegs?: readonly ComboPositionLeg[];
  /** Can be more than `comboLegs` holds. */
  comboLegsTotal?: number;
  comboLegPositionIds?: readonly string[];
  /** Decimal text. */
  comboSharesBalance?: string;
  /** What the combo pays if every leg wins; once it is over, what it pays. */
  comboPotentialPayout?: number;
  comboEntryMultiplier?: number;
  comboSellAvailable?: boolean;
  /** `potentialPayout` is an estimate of what a sale would bring. */
  comboValueEstimated?: boolean;
  comboOpenedAt?: string;
}

/** One pick of a combo that somebody holds. */
export interface ComboPositionLeg {
  /** "OPEN", "RESOLVED_WIN", "RESOLVED_LOSS", or another text for a result that is not known yet. */
  status?: string;
  marketTitle?: string;
  title?: string;
  eventTitle?: string;
  pick?: string;
  outcome?: string;
  side?: string;
  /** From 0 to 1; above 1 it is a percentage. */
  price?: number;
  endDate?: string;
  resolvedAt?: string;
  icon?: string;
  meta?: string;
  sportsGameId?: string;
  eventId?: string;
  eventSlug?: string;
  marketSlug?: string;
  conditionId?: string;
  isSportsMarket?: boolean;
}

type AnyRecord = PolymarketPositionRecord & Partial<ScopedPositionRecord>;

interface MappedRecord {
  position: PredictionPosition;
  index: number;
  t: Translate;
}

/** Many screens make rows of the same records, some of them with every price. Somebody may have thousands. */
const mapped = new WeakMap<AnyRecord, MappedRecord>();

export function mapPolymarketPositions(records: readonly AnyRecord[], t: Translate): PredictionPosition[] {
  return records.map((record, index) => {
    const known = mapped.get(record);
    if (known?.index === index && known.t === t) return known.position;
    const position = mapPolymarketPosition(record, index, t);
    mapped.set(record, { position, index, t });
    return position;
  });
}

function mapPolymarketPosition(record: AnyRecord, index: number, t: Translate): PredictionPosition {
  const { size, avgPrice, currentPrice, initialValue, value, tokenId, conditionId, slug, eventSlug } = record;
  const stake = initialValue ?? (size && avgPrice ? size * avgPrice : 0);
  // A price of 0 is a lost bet. Only without any price does the stake stand in.
  const potentialPayout =
    size && currentPrice ? size * currentPrice : (value ?? (currentPrice === 0 ? 0 : stake));
  const pnl = potentialPayout - stake;
  const known = Number.isFinite;
  return {
    id: identifyPositionRecord(record, index),
    platform: 'polymarket',
    marketId: eventSlug ?? slug ?? conditionId ?? tokenId ?? `market-${index}`,
    question:
      record.marketTitle ??
      record.eventTitle ??
      readSlug(slug ?? eventSlug) ??
      t('prediction.positions.unknownMarket', 'Unknown market'),
    outcomeLabel: record.outcome ?? nameOutcome(record.outcomeIndex, t),
    stake,
    potentialPayout,
    pnl,
    pnlPercent: stake > 0 ? (pnl / stake) * 100 : 0,
    valueUnavailable: !(known(currentPrice) && known(size)) && !known(value),
    costUnavailable: !known(initialValue) && !(known(size) && known(avgPrice)),
    placedAt: record.endDate,
    status: record.redeemable ? 'resolved' : record.closed ? 'pending_redemption' : 'open',
    tokenId,
    outcomeIndex: record.outcomeIndex,
    size,
    curPrice: currentPrice,
    avgPrice,
    icon: record.imageUrl,
    redeemable: Boolean(record.redeemable),
    conditionId,
    negativeRisk: record.isNegRisk,
    eventId: record.eventId,
    eventSlug,
    slug,
    sportsGameId: record.sportsGameId,
    ...accountFields(record),
  };
}

/** "will-it-rain" as people write it. */
const readSlug = (slug: string | undefined) =>
  slug && slug.charAt(0).toUpperCase() + slug.slice(1).replaceAll('-', ' ');

function nameOutcome(outcomeIndex: number | undefined, t: Translate): string {
  if (outcomeIndex === undefined) return t('prediction.positions.outcomeFallback', 'Outcome');
  return t('prediction.create.outcomeTitle', 'Outcome {{index}}', { index: String(outcomeIndex + 1) });
}

function accountFields({ __predictionAccount: scope }: AnyRecord) {
  if (!scope) return undefined;
  const { positionKey, ...predictionAccount } = scope;
  return { id: positionKey, predictionAccount };
}
