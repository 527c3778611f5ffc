/*
 * Builds the share card that sums up how somebody's predictions went. The raw input is first
 * turned into a consistent record with whole counts, a limited tape and the best calls in order.
 * The headline is then selected from that record, with amounts hidden, and decides between a
 * featured hero and a plain count. The record travels along on the card and keeps the realized
 * profit, while options are applied at the end.
 */
import { isFiniteNumber } from '@/core/records';
import { t } from '@/ui/language';
import { getResultBackground } from './backgrounds';
import { withFactoryOptions } from './cardRules';
import { formatRecordCalls, PREDICTION_RECORD_PERIOD_LABELS, selectRecordHeadline } from './recordHeadline';
import type { PredictionRecordShareInput } from './recordShare';
import type { ShareCardModel, ShareCardOptions, ShareCardRecord, ShareCardTopCall } from './shareCard';

/** The newest that a card has room for. */
export const RECORD_TAPE_MAX = 60;
/**
 * Applied after sorting, so these are the calls with the highest returns and not the latest.
 */
export const RECORD_TOP_CALLS_MAX = 3;

/**
 * The lists and the time may be left out; they become empty lists and the current time.
 */
export type RecordShareInput = Omit<PredictionRecordShareInput, 'tape' | 'topCalls' | 'capturedAt'> &
  Partial<Pick<PredictionRecordShareInput, 'tape' | 'topCalls' | 'capturedAt'>>;

/** How somebody's predictions went. The card's own texts never speak of money: its owner may hide that. */
export function createPredictionRecordShareCard(
  input: RecordShareInput,
  options?: ShareCardOptions,
): ShareCardModel {
  const record = createRecord(input);
  const { calls, won, periodLabel, realizedPnl } = record;
  // Since amounts are hidden here, the kind is never `profit`, however large the profit is.
  const { kind, hero, kicker, subline } = selectRecordHeadline(record, { hideAmounts: true });
  // The remaining kind, `calls`, gets the neutral count as its hero.
  const isFeatured = kind === 'best-call' || kind === 'streak';
  const callsText = formatRecordCalls(calls);
  // The background is the one trace of the profit outside the record, and zero counts as a gain. A
  // featured label is the kicker in sentence case: "BEST CALL THIS MONTH" becomes "Best call this
  // month".
  const card: ShareCardModel = {
    kind: 'prediction-record',
    template: 'prediction-record',
    productLabel: 'Predictions',
    headline: 'Prediction record',
    title: `My prediction record · ${callsText}`,
    subtitle: periodLabel,
    iconText: 'PM',
    backgroundImage: getResultBackground(realizedPnl >= 0),
    statusLabel: periodLabel,
    hero: isFeatured
      ? { value: hero, label: kicker.charAt(0) + kicker.slice(1).toLowerCase(), tone: 'up' }
      : { value: `${won} right`, label: periodLabel, tone: 'neutral' },
    metrics: [],
    record,
    privacyToggleLabel: t('share.card.hideAmounts', 'Hide amounts'),
    messageTitle: 'My Nuvra prediction record',
    messageBody: isFeatured ? subline : `${won} of ${callsText} right · ${periodLabel}.`,
    hashtags: ['Nuvra', 'Predictions'],
  };
  return withFactoryOptions(card, options);
}

/**
 * Makes the counts agree: never more wins than calls, and never a streak longer than the wins. The
 * headline relies on this when it writes "5 of 8".
 */
function createRecord(input: RecordShareInput): ShareCardRecord {
  const { range, realizedPnl, tape = [], topCalls = [], capturedAt } = input;
  // Has to come before the wins, which it limits.
  const calls = toCount(input.calls);
  const won = toCount(input.wins, calls);
  // The tape is cut from the front, so it must run from oldest to newest. `flatMap` makes a new
  // array, which is why the sort doesn't reorder the caller's list.
  return {
    range,
    periodLabel: PREDICTION_RECORD_PERIOD_LABELS[range],
    capturedAt: capturedAt || new Date().toISOString(),
    calls,
    won,
    currentStreak: toCount(input.currentStreak, won),
    realizedPnl: isFiniteNumber(realizedPnl) ? realizedPnl : 0,
    tape: tape.slice(-RECORD_TAPE_MAX),
    topCalls: topCalls
      .flatMap(readTopCall)
      .sort((one, other) => other.returnPct - one.returnPct)
      .slice(0, RECORD_TOP_CALLS_MAX),
  };
}

/**
 * Rounds to a whole number between 0 and `most`: 3.6 becomes 4, -2 becomes 0, and 9 with a limit
 * of 4 becomes 4. NaN and infinities give 0.
 */
const toCount = (value: number, most = Number.POSITIVE_INFINITY): number =>
  isFiniteNumber(value) ? Math.min(most, Math.max(0, Math.round(value))) : 0;

/** Only a gain is worth telling. */
function readTopCall(call: ShareCardTopCall): ShareCardTopCall[] {
  // Returns a list of one or none, so that `flatMap` can drop and tidy calls in a single pass.
  const { imageUrl, outcome, entryPrice, returnPct } = call;
  const title = call.title?.trim();
  if (!title || !isFiniteNumber(returnPct) || returnPct <= 0) return [];
  // Only a probability from 0 to 1 is accepted, both ends included. A price like 1.2 is left out,
  // but the call stays.
  const isPrice = isFiniteNumber(entryPrice) && entryPrice >= 0 && entryPrice <= 1;
  return [
    {
      title,
      imageUrl: imageUrl || undefined,
      outcome: outcome?.trim() || undefined,
      entryPrice: isPrice ? entryPrice : undefined,
      returnPct,
    },
  ];
}
