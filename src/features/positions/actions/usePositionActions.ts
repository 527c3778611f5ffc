import { useRef } from 'react';
import { formatUsd } from '@/core/figures';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { finitePositionNumber, getPositionPresentation } from '@/core/positions/presentation';
import { noteOwner } from '@/core/session/owner';
import type { RedemptionPhase } from '@/core/trading/tradingStore';
import { shareCombo, sharePosition } from '@/features/share/present/shareCards';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { type Translate, useTranslation } from '@/ui/language';
import { usePositionLivePrice } from '../prices/positionPrices';
import { getRedemptionKind } from '../redemption/redemptionParams';
import { usePositionRedemption } from '../redemption/usePositionRedemption';
import { canSellComboPosition } from './comboActions';
import type { PositionActions } from './positionActions';
import { canSellPosition, getAvailableShares, openPositionSale } from './sellPosition';
import { createComboCard, createPositionCard, hasShareableFigures } from './sharePosition';

export interface PositionActionOptions {
  /** The controls stand in the position's sheet, which closes before a sale opens. */
  fromSheet?: boolean;
  /** The redemption was sent. The position goes a little later. */
  onRedemptionSubmitted?: () => void;
}

/** Everything that a row or a sheet says of one position and lets the person do with it. */
export function usePositionActions(
  position: PredictionPosition,
  { fromSheet = false, onRedemptionSubmitted }: PositionActionOptions = {},
): PositionActions {
  const { t } = useTranslation();
  const { isCombo = false, platform, status, tokenId, stake, size, avgPrice } = position;
  // What a decided market pays is in the position. Its last bids are no price any more.
  const livePrice = usePositionLivePrice(status === 'resolved' ? null : tokenId);
  const canRedeem = canRedeemPosition(position);
  // A linked account can hold the same shares.
  const redemption = usePositionRedemption(canRedeem ? position : undefined);
  const isSheetClosing = useRef(false);

  const effectivePrice = isCombo ? position.curPrice : (livePrice ?? position.curPrice);
  const isPriced = !isCombo && finitePositionNumber(size) && finitePositionNumber(effectivePrice);
  const livePayout = isPriced ? size * effectivePrice : position.potentialPayout;
  const pnl = (isCombo ? position.pnl : undefined) ?? livePayout - stake;
  const figures = getPositionPresentation(position, livePrice);
  const valueDisplay = formatUsd(isCombo ? livePayout : figures.value);

  const canSell = canSellPosition(position);
  const canComboSell = canSellComboPosition(position);
  // The stake stands in for a payout that is not known: it makes no winner.
  const payout = isCombo || figures.value !== undefined ? livePayout : undefined;
  const isSettledWinner = status !== 'open' && getRedemptionKind(payout) === 'claim';
  const knownFigures = hasShareableFigures(figures) && finitePositionNumber(avgPrice) ? figures : undefined;

  function handleShare(): void {
    if (isCombo) void shareCombo(createComboCard(position, t));
    else if (knownFigures) void sharePosition(createPositionCard(position, knownFigures));
  }

  async function handleSell(): Promise<void> {
    if (!fromSheet) return runGuarded(DOUBLE_TAP_MS, () => openPositionSale(position, effectivePrice));
    if (isSheetClosing.current || !(canSell || canComboSell)) return;
    isSheetClosing.current = true;
    const owner = noteOwner();
    const isClosed = await dismissSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS).then(
      () => true,
      () => false,
    );
    if (!isClosed) {
      isSheetClosing.current = false;
      return;
    }
    await nextFrame();
    if (owner.isCurrent()) openPositionSale(position, effectivePrice);
  }

  async function handleRedeem(): Promise<void> {
    if (!canRedeem) return;
    // The redemption itself tells of a failure.
    const submitted = await redemption.redeem(payout).catch(() => undefined);
    if (submitted) onRedemptionSubmitted?.();
  }

  return {
    isCombo,
    isHyperliquid: platform === 'hyperliquid',
    livePrice,
    effectivePrice,
    livePayout,
    pnl,
    pnlPercent: stake > 0 ? (pnl / stake) * 100 : 0,
    availableShares: getAvailableShares(position),
    canSell,
    canComboSell,
    canRedeem: canRedeem && !redemption.isCollected,
    canSharePosition: isCombo || knownFigures !== undefined,
    isSettledWinner,
    isRedeeming: redemption.isPending,
    redemptionPhase: redemption.phase,
    redemptionPhaseLabel: redemption.phase && getPhaseLabel(redemption.phase, t),
    redemptionActionLabel: getRedemptionLabel(),
    displayEvidence: figures,
    valueDisplay,
    handleShare,
    handleSell,
    handleRedeem,
  };

  function getRedemptionLabel(): string {
    if (!isCombo && figures.value === undefined) return t('prediction.positionDetail.redeem', 'Collect');
    return isSettledWinner
      ? t('prediction.positionRow.redemption.claim', 'Collect {{amount}}', { amount: valueDisplay })
      : t('prediction.positionRow.redemption.clear', 'Clear');
  }
}

/** A linked account collects on the venue's own site. */
function canRedeemPosition(position: PredictionPosition): boolean {
  const { isCombo, status, redeemable, conditionId, predictionAccount: account } = position;
  const isDecided = !isCombo && status === 'resolved' && Boolean(redeemable && conditionId);
  return isDecided && account?.kind !== 'linked' && account?.canRedeem !== false;
}

function getPhaseLabel(phase: RedemptionPhase, t: Translate): string {
  const labels: Record<RedemptionPhase, string> = {
    preparing: t('prediction.positionRow.redemption.preparing', 'Preparing…'),
    signing: t('prediction.positionRow.redemption.signing', 'Signing…'),
    submitting: t('prediction.positionRow.redemption.submitting', 'Submitting…'),
    confirming: t('prediction.positionRow.redemption.confirming', 'Confirming…'),
  };
  return labels[phase];
}

/** A screen that opens in the frame in which a sheet goes would go with it. */
const nextFrame = () => new Promise<void>((resolve) => void requestAnimationFrame(() => resolve()));
