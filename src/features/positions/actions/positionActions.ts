import type { PositionPresentation } from '@/core/positions/presentation';
import type { RedemptionPhase } from '@/core/trading/tradingStore';

/** What the person can do with a position, and what its controls say. */
export interface PositionActions {
  isCombo: boolean;
  isHyperliquid: boolean;
  livePrice: number | null;
  effectivePrice: number | undefined;
  livePayout: number;
  pnl: number;
  pnlPercent: number;
  /** Without those that wait in open sell orders. */
  availableShares: number;
  canSell: boolean;
  canComboSell: boolean;
  canRedeem: boolean;
  /** False while a figure that the card shows is not known. */
  canSharePosition: boolean;
  isSettledWinner: boolean;
  isRedeeming: boolean;
  redemptionPhase: RedemptionPhase | null;
  redemptionPhaseLabel: string | null;
  redemptionActionLabel: string;
  displayEvidence: PositionPresentation;
  valueDisplay: string;
  handleShare: () => void;
  handleSell: () => Promise<void>;
  handleRedeem: () => Promise<void>;
}
