import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectRecordHeadline } from './recordHeadline';
import type { ShareCardComboSummary, ShareCardMetric, ShareCardModel } from './shareCard';

const hideFigure = <Figure extends ShareCardMetric>(figure: Figure): Figure =>
  figure.private ? { ...figure, value: HIDDEN } : figure;

/** A copy that others may see: for the picture and for the message. */
export function withoutPrivateValues(card: ShareCardModel): ShareCardModel {
  const { hero, metrics, event, upOrDown, comboSummary, record, secondaryPillPrivate } = card;
  return {
    ...card,
    hero: hideFigure(hero),
    // They have their amounts within a text.
    primaryPill: secondaryPillPrivate ? undefined : card.primaryPill,
    secondaryPill: secondaryPillPrivate ? undefined : card.secondaryPill,
    metrics: metrics?.map(hideFigure),
    event: event && { ...event, result: hideFigure(event.result), metrics: event.metrics.map(hideFigure) },
    upOrDown: upOrDown && { ...upOrDown, metrics: upOrDown.metrics?.map(hideFigure) },
    comboSummary: comboSummary && hideAmounts(comboSummary),
    // Only a profit that opens the record is ever told.
    record: record && selectRecordHeadline(record).kind === 'profit' ? { ...record, realizedPnl: 0 } : record,
  };
}

const hideAmounts = (summary: ShareCardComboSummary): ShareCardComboSummary => ({
  ...summary,
  stake: summary.stake && HIDDEN,
  payout: summary.payout && HIDDEN,
  payoffLabel: undefined,
});
