import { useEffect, useEffectEvent, useState } from 'react';
import type { UpOrDownMarket, UpOrDownOutcome, UpOrDownSide } from '@/core/rounds/round';
import { openScreen } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { useRoundSeconds } from '../chart/useRoundSeconds';
import { readFill } from '../orders/fills';
import { shouldAutoAdvanceAfterResolution } from '../rail/roundPresentation';
import { BetBar } from './BetBar';
import { PositionStrip } from './bar/PositionStrip';
import { isRoundOver } from './bar/roundResult';
import { SettlementBar } from './bar/SettlementBar';
import { TradeBarShell } from './bar/TradeBarShell';
import { TradeReceiptBar } from './bar/TradeReceiptBar';
import { PendingOrderStatusCard } from './PendingOrderStatusCard';
import { PositionBar } from './PositionBar';
import { type RoundTrade, useRoundTrade } from './useRoundTrade';

interface TradeBarViewProps {
  /** As it stands now. */
  market: UpOrDownMarket;
  trade: RoundTrade;
  outcome: UpOrDownOutcome | undefined;
  hasJustEnded: boolean;
  isActive: boolean;
  /** What somebody pressed on the way here. */
  chosenSide?: UpOrDownSide | null;
  /** `isAsked` is false when the screen goes on by itself. */
  onNextRound: (how: { isAsked: boolean }) => unknown;
}

interface TradeBarProps extends Omit<TradeBarViewProps, 'trade'> {
  /** The round's own record; none while it loads. */
  record: UpOrDownMarket | undefined;
}

/** Seconds after which a verdict is late. */
const VERDICT_DUE = 120;
/** Time to read who won, for somebody who had no bet on it. */
const VERDICT_SHOWN_MS = 6000;

const viewOrders = () => openScreen('/prediction/positions?tab=orders');

/** The foot of a round, on which the person's own account trades. */
export function TradeBar({ record, ...view }: TradeBarProps) {
  const trade = useRoundTrade(view.market, record, view.isActive);
  return <TradeBarView {...view} trade={trade} />;
}

/** What matters most: the order under way, the last result, the verdict, the holding, the bet. */
export function TradeBarView({
  market,
  trade,
  outcome,
  hasJustEnded,
  isActive,
  chosenSide = null,
  onNextRound,
}: TradeBarViewProps) {
  const { t } = useTranslation();
  const { pending, pendingStatus, result, position } = trade;
  const lateFrom = market.candleEndTime && market.candleEndTime + VERDICT_DUE;
  const now = useRoundSeconds(lateFrom, isActive);
  const isOver = outcome !== undefined || isRoundOver(market, now);
  const [wasOverWhenOpened] = useState(isOver);

  // A bet that was begun on one round must not stand ready on another.
  const { resetBetInput, setBetSide } = trade;
  useEffect(() => {
    resetBetInput();
    setBetSide(chosenSide);
    return resetBetInput;
  }, [resetBetInput, setBetSide, chosenSide]);

  // Whoever watches their bet to its end is told how it ended. What it cost stands there too.
  const isReceiptOld = outcome !== undefined && result?.action === 'BUY' && Boolean(readFill(result.receipt));
  const closeReceipt = useEffectEvent(trade.closeResult);
  useEffect(() => {
    if (isReceiptOld) closeReceipt();
  }, [isReceiptOld]);

  const hasPosition = !trade.isHoldingKnown || Boolean(position || pending || result || trade.isSubmitting);
  // Whoever opens a round that is over wants to see how it ended, and stays.
  const goesOn =
    isActive &&
    hasJustEnded &&
    !wasOverWhenOpened &&
    shouldAutoAdvanceAfterResolution({ hasPosition, hasReleasedSettlement: false });
  const goOn = useEffectEvent(() => onNextRound({ isAsked: false }));
  useEffect(() => {
    if (!goesOn) return;
    const timer = setTimeout(() => goOn(), VERDICT_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [goesOn]);

  if (pending && pendingStatus) {
    return (
      <TradeBarShell title={t('upOrDown.trade.orderStatus', 'Order status')}>
        {pending.baselinePosition && <PositionStrip position={pending.baselinePosition} />}
        <PendingOrderStatusCard
          key={pending.orderId}
          inline
          {...pending}
          stage={pendingStatus.stage}
          requiresAcknowledgement={pendingStatus.requiresAcknowledgement}
          onAcknowledge={trade.acknowledgePending}
          onViewOrders={viewOrders}
        />
      </TradeBarShell>
    );
  }
  if (result) return <TradeReceiptBar result={result} onDone={trade.closeResult} onViewOrders={viewOrders} />;
  if (isOver) {
    return (
      <SettlementBar
        market={market}
        outcome={outcome}
        trade={trade}
        isDelayed={lateFrom !== undefined && now >= lateFrom}
        onNextRound={() => void onNextRound({ isAsked: true })}
      />
    );
  }
  if (position && !trade.isGuest && !trade.isAddingMore) {
    return <PositionBar key={position.tokenId} market={market} position={position} trade={trade} />;
  }
  return <BetBar market={market} trade={trade} />;
}
