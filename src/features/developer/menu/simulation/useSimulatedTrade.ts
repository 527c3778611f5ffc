import { useCallback, useState } from 'react';
import type { UpOrDownSide } from '@/core/rounds/round';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import type { UpOrDownPosition } from '@/features/rounds/orders/roundPositions';
import type { RoundTrade } from '@/features/rounds/round/useRoundTrade';
import { showInfoToast } from '@/ui/feedback/showToast';

const NEW_BET = { betSide: null as UpOrDownSide | null, betAmount: 10 };

const showDevPlaceBetToast = () => showInfoToast('Simulated bet: no order was sent');
const showDevSellPositionToast = () => showInfoToast('Simulated sale: no order was sent');
const ignore = () => undefined;

/** Trading on a round that only looks real. Its bet is no other screen's, and goes with it. */
export function useSimulatedTrade(activePosition: UpOrDownPosition | undefined): RoundTrade {
  const [bet, setBet] = useState(NEW_BET);
  const [betSlippage, setBetSlippage] = useState(5);
  const [isAddingMore, setAddingMore] = useState(false);
  // The trade bar begins anew when one of these two changes.
  const setBetSide = useCallback(
    (betSide: UpOrDownSide | null) => setBet((before) => ({ ...before, betSide })),
    [],
  );
  const resetBetInput = useCallback(() => setBet(NEW_BET), []);
  const dismissBet = () => {
    setBetSide(null);
    setAddingMore(false);
  };
  return {
    ...bet,
    betSlippage,
    setBetSide,
    setBetAmount: (betAmount) => setBet((before) => ({ ...before, betAmount })),
    setBetSlippage,
    resetBetInput,
    accountId: MANAGED_ACCOUNT_ID,
    isTradingEnabled: true,
    canOpenPositions: true,
    needsApproval: false,
    isEnabling: false,
    enableTrading: async () => undefined,
    polymarketBalance: '100',
    cashElsewhere: undefined,
    isGuest: false,
    pending: null,
    pendingStatus: undefined,
    result: undefined,
    position: activePosition,
    freeShares: activePosition?.shares,
    isHoldingKnown: true,
    positionReads: [],
    otherPosition: undefined,
    isAddingMore,
    isSubmitting: false,
    isReady: true,
    isPlacingBet: false,
    isSelling: false,
    async handlePlaceBet() {
      showDevPlaceBetToast();
      dismissBet();
    },
    handleSellPosition: async () => showDevSellPositionToast(),
    handleAddMore() {
      if (!activePosition) return;
      setBetSide(activePosition.side);
      setAddingMore(true);
    },
    selectPosition: ignore,
    askToSignIn: ignore,
    dismissBet,
    closeResult: dismissBet,
    acknowledgePending: ignore,
  };
}
