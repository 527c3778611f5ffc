import { formatCompactCurrency, formatUsd } from '@/core/figures';
import { formatComboMultiplier } from '@/core/positions/positionTexts';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import {
  COMBO_POSITION_MIN_DISPLAY_SHARES,
  finitePositionNumber,
  isComboPaying,
} from '@/core/positions/presentation';
import type { Translate } from '@/core/translate';

/** A sale names every leg, and a combo has two at least. */
const MIN_LEGS = 2;

const isTooSmall = ({ size = 0 }: PredictionPosition) => size < COMBO_POSITION_MIN_DISPLAY_SHARES;
const lacksLegs = ({ comboLegPositionIds = [] }: PredictionPosition) => comboLegPositionIds.length < MIN_LEGS;

export function canSellComboPosition(position: PredictionPosition): boolean {
  const isOffered = position.isCombo === true && position.comboSellAvailable === true;
  const canSign = position.predictionAccount?.canSell !== false;
  return isOffered && canSign && !isTooSmall(position) && !lacksLegs(position);
}

/** Of a combo that is over and was not lost: nobody has to collect it. */
export const sayComboIsPaying = (t: Translate): string =>
  t('prediction.positionRow.comboStatus.paying', 'Being paid out');

/** None for a combo that the venue would buy back. */
export function getComboSellUnavailableReason(position: PredictionPosition, t: Translate): string | null {
  const { isCombo, comboSellAvailable, comboStatus } = position;
  if (!isCombo || comboSellAvailable) return null;
  if (isComboPaying(comboStatus) || comboStatus === 'RESOLVED_LOSS') {
    return t(
      'prediction.positionRow.comboAvailability.resolved',
      'This Combo is resolved and can no longer be sold.',
    );
  }
  if (isTooSmall(position)) {
    return t(
      'prediction.positionRow.comboAvailability.minimum',
      'The remaining balance is too small to sell.',
    );
  }
  return lacksLegs(position)
    ? t('prediction.positionRow.comboAvailability.missingDetails', 'Sell details are still being indexed.')
    : t(
        'prediction.positionRow.comboAvailability.temporarilyUnavailable',
        'Selling is temporarily unavailable.',
      );
}

/** What a shared slip says of a leg: how it ended, or its price. */
export function getComboLegSharePrice({ status, price }: ComboPositionLeg, t: Translate): string | undefined {
  if (status === 'RESOLVED_WIN') return t('prediction.positionRow.comboStatus.won', 'Won');
  if (status === 'RESOLVED_LOSS') return t('prediction.positionRow.comboStatus.lost', 'Lost');
  return formatComboShareCents(price);
}

/** "$1.2M", "$12.3K", "$950", "$9.50". */
export function formatComboShareCurrency(value: number | null | undefined): string | undefined {
  if (!finitePositionNumber(value)) return undefined;
  return value >= 10 ? formatCompactCurrency(value) : formatUsd(value);
}

/** "43¢", from a price or from one in cents. */
export function formatComboShareCents(price: number | null | undefined): string | undefined {
  if (!finitePositionNumber(price) || price <= 0) return undefined;
  const probability = Math.min(price > 1 ? price / 100 : price, 1);
  return `${Math.round(probability * 100)}¢`;
}

export const formatComboShareMultiplier = formatComboMultiplier;
