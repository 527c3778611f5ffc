import { HIDDEN } from '@/core/assets/formatters/hidden';
import { countOf, formatPaidCents, formatShareCount, MISSING } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionMatchup } from '@/core/positions/presentation';
import type { PnlTone } from '@/frame/docks/globalDock';
import type { Translate } from '@/ui/language';
import type { PositionActions } from '../actions/positionActions';
import { getComboLegProgress } from '../scoreboard/positionGroups';
import { getCallState } from './callTexts';
import { getShownFigures } from './shownFigures';

/** All that a compact row of a list says of its position. */
export interface PositionListRowModel {
  title: string;
  eventLabel?: string;
  opponent?: string;
  league?: string;
  winningOutcome?: string;
  outcome: string;
  ownership: string;
  value: string;
  valueTone?: PnlTone;
  result: string;
  /** "label": it names the value instead of judging it. */
  resultTone: PnlTone | 'label';
  imageUrl?: string;
  /** Of a linked account. */
  accountLabel?: string;
}

export interface PositionListRowAction {
  label: string;
  tone: 'primary' | 'danger';
  onPress: () => void;
  disabled: boolean;
  testID: string;
}

const isSingleWinner = ({ isCombo, status }: PredictionPosition, { isSettledWinner }: PositionActions) =>
  !isCombo && status !== 'open' && isSettledWinner;

export function getListRowModel(
  position: PredictionPosition,
  actions: PositionActions,
  hidden: boolean,
  t: Translate,
): PositionListRowModel {
  const { isCombo, status, question, predictionAccount: account } = position;
  const outcome = sayOutcome(position.outcomeLabel, t);
  const { value, pnl, pnlTone } = getShownFigures(actions, hidden);
  const ownership = isCombo ? getComboSummary(position, t) : getOwnership(position, t, hidden);
  const model = {
    title: question,
    outcome: isCombo ? (getComboStatus(position, t) ?? ownership) : outcome,
    ownership,
    imageUrl: position.icon,
    accountLabel: account?.kind === 'linked' ? account.label : undefined,
  };
  const state = getCallState(position);
  if (status === 'open' || state === 'awaiting' || state === 'decided') {
    return { ...model, value, result: pnl, resultTone: pnlTone };
  }
  if (!actions.isSettledWinner) {
    const result = t('prediction.positionRow.loss', 'Loss');
    return { ...model, value: pnl, valueTone: pnlTone, result, resultTone: pnlTone };
  }
  const won = {
    ...getPositionMatchup(position),
    winningOutcome: t('prediction.positionRow.winningOutcome', '{{outcome}} · Won', { outcome }),
  };
  const result = t('prediction.positionRow.metrics.payout', 'Payout');
  return { ...model, ...(!isCombo && state !== 'settled' && won), value, result, resultTone: 'label' };
}

export function getListRowAction(
  position: PredictionPosition,
  actions: PositionActions,
  t: Translate,
): PositionListRowAction | undefined {
  const { canRedeem, canSell, canComboSell, isRedeeming, redemptionPhaseLabel } = actions;
  if (canRedeem) {
    const label = isSingleWinner(position, actions) ? getShortCollectLabel(t) : actions.redemptionActionLabel;
    return {
      label: redemptionPhaseLabel ?? label,
      tone: 'primary',
      onPress: () => void actions.handleRedeem(),
      disabled: isRedeeming,
      testID: 'prediction.position.redeem',
    };
  }
  if (!canSell && !canComboSell) return undefined;
  return {
    label: getSellLabel(t),
    tone: 'danger',
    onPress: () => void actions.handleSell(),
    disabled: isRedeeming,
    testID: 'prediction.position.sell',
  };
}

export const getSellLabel = (t: Translate): string => t('prediction.positionRow.sell', 'Sell');

/** Without the amount, for a narrow row and while balances are hidden. */
export const getShortCollectLabel = (t: Translate): string =>
  t('prediction.positionRow.redemption.claimShort', 'Collect');

/** "12.5 shares · avg 45¢". Each share pays a dollar, so their number is hidden with the balances. */
export function getOwnership(
  { size, avgPrice, status }: PredictionPosition,
  t: Translate,
  hidden: boolean,
): string {
  const price = avgPrice === undefined ? MISSING : formatPaidCents(avgPrice);
  const shares = hidden ? HIDDEN : formatShareCount(size);
  const values = { count: countOf(shares), shares, price };
  return status === 'open'
    ? t('prediction.positionRow.ownedAt', {
        ...values,
        defaultValue_one: '{{shares}} share · avg {{price}}',
        defaultValue_other: '{{shares}} shares · avg {{price}}',
      })
    : t('prediction.positionRow.boughtAt', {
        ...values,
        defaultValue_one: '{{shares}} share · bought at {{price}}',
        defaultValue_other: '{{shares}} shares · bought at {{price}}',
      });
}

export function getComboStatus({ comboStatus }: PredictionPosition, t: Translate): string | undefined {
  if (!comboStatus) return undefined;
  if (comboStatus === 'PARTIAL') return t('prediction.positionRow.comboStatus.partial', 'Partly decided');
  if (comboStatus === 'RESOLVED_WIN') return t('prediction.positionRow.comboStatus.won', 'Won');
  if (comboStatus === 'RESOLVED_LOSS') return t('prediction.positionRow.comboStatus.lost', 'Lost');
  if (comboStatus === 'RESOLVED_PARTIAL') return t('hip4.result.settled', 'Settled');
  return t('prediction.positionRow.comboStatus.active', 'Active');
}

/** "3 picks", "1 of 3 picks won". */
function getComboSummary(position: PredictionPosition, t: Translate): string {
  const { total, won } = getComboLegProgress(position);
  if (won > 0)
    return t('prediction.positionRow.comboWonPicks', '{{won}} of {{total}} picks won', { won, total });
  return t('prediction.positionRow.comboPickCount', {
    count: total,
    defaultValue_one: '{{count}} pick',
    defaultValue_other: '{{count}} picks',
  });
}
