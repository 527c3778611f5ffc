import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getReadState, type Read } from '@/core/query/readState';
import { createPersonStore } from '@/core/stores/createStore';
import { useBuyer } from '@/core/trading/purchases/buyer';
import { isPurchaseUnderWay } from '@/core/trading/purchases/purchaseStore';
import { getMsSinceTrade, hasJustTraded } from '@/core/trading/tradeRefetch';
import { generateRedemptionKey, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { usePositionsPriceStore } from '@/features/positions/prices/positionPrices';
import type { PortfolioDataStatus } from '../header/headerRecords';
import { isAmountKnown } from '../header/shownAmount';
import { decideMoney } from './moneyDecision';
import { describeMoney, type Money } from './moneyForms';
import type { PortfolioCashReading } from './usePortfolioCash';
import { useUnpaid } from './useUnpaid';

/** By what the portfolio shows: the last cash and positions that belong together. */
const useMoneyStore = createPersonStore<Readonly<Record<string, Money>>>(() => ({}));

interface MoneyReading {
  cash: PortfolioCashReading;
  positions: readonly PredictionPosition[];
  /** Those that the positions come from. */
  reads: readonly Read[];
  isActive: boolean;
  /** Asks for the positions anew. */
  readPositions: () => Promise<unknown>;
}

/**
 * The cash and the positions that make the total. They are read apart, so money that changes its form would be missing
 * for a while, or counted twice: until both tell of the change, those from before it stand.
 */
export function useSettledMoney(
  selection: string,
  { cash, positions: listed, reads, isActive, readPositions }: MoneyReading,
) {
  const settled = useMoneyStore((moments) => moments[selection]);
  const { inOrders, isKept, status } = cash;
  const isRead = isAmountKnown(status) && !isKept && getReadState(reads) === 'complete';
  const { unpaid, isLooking } = useUnpaid(listed, isRead ? cash.cash : undefined);
  const positions = useUntold(unpaid);
  const isKnown = isRead && !isLooking;
  const read: Money | undefined =
    isKnown && inOrders !== undefined ? { cash: cash.cash, inOrders, positions } : undefined;
  const description = read && describeMoney(read);
  const collecting = useLingering(useCollecting(positions));
  const isCollecting = collecting.length > 0;
  const account = useBuyer()?.account ?? '';

  /** Shows what was read, or gives the pauses after which both sides are read again first. */
  const takeIn = useEffectEvent((isLastLook = false): readonly number[] => {
    const shown = useMoneyStore.getState()[selection];
    if (!read) return [];
    const { prices } = usePositionsPriceStore.getState();
    // A payout that has come is among the cash by the next look: nothing more is awaited for it.
    const isBuying = isPurchaseUnderWay(account);
    const { pausesMs, isPayout } = decideMoney({
      ...{ shown, read, prices, collecting },
      isTrading: positions === unpaid && (hasJustTraded() || isBuying),
      sinceTradeMs: isBuying ? 0 : getMsSinceTrade(),
    });
    if (pausesMs.length > 0 && (isPayout || !isLastLook)) return pausesMs;
    if (shown?.positions !== positions || describeMoney(shown) !== description) {
      useMoneyStore.setState({ [selection]: read });
    }
    return [];
  });
  const readAgain = useEffectEvent(() => Promise.allSettled([cash.refetch(), readPositions()]));

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read is the reason, not an input
  useEffect(() => void takeIn(), [positions]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read is the reason, not an input
  useEffect(() => {
    const pauses = takeIn();
    if (pauses.length === 0 || !isActive) return;
    let isOver = false;
    void (async () => {
      for (const pause of pauses) {
        await readAgain();
        await new Promise((resolve) => setTimeout(resolve, pause));
        if (isOver) return;
      }
      takeIn(true);
    })();
    return () => {
      isOver = true;
    };
  }, [selection, description, isActive, isCollecting]);

  // What has been sold or collected is in play no more, also while its dollars are awaited.
  const held = new Set(positions.map(({ id }) => id));
  const gone = (settled?.positions ?? []).flatMap(({ id }) => (held.has(id) ? [] : id));
  const unsettled: PortfolioDataStatus = isAmountKnown(status) ? 'loading' : status;
  return {
    cash: settled ? { ...settled, status } : { cash: 0, inOrders: undefined, status: unsettled },
    positions: settled?.positions ?? positions,
    collecting: [...collecting, ...gone],
  };
}

/** Without those that the person has been told are collected: the venue's list can name them for minutes more. */
function useUntold(positions: readonly PredictionPosition[]): readonly PredictionPosition[] {
  const pending = usePolymarketTradingStore(({ pendingRedemptions }) => pendingRedemptions);
  return useMemo(() => {
    const isTold = ({ conditionId = '', tokenId = '' }: PredictionPosition) =>
      pending.get(generateRedemptionKey(conditionId, tokenId))?.isTold === true;
    return pending.size > 0 && positions.some(isTold) ? positions.filter((one) => !isTold(one)) : positions;
  }, [positions, pending]);
}

/** The ids of the positions whose payout is on its way. */
const useCollecting = (positions: readonly PredictionPosition[]): readonly string[] =>
  usePolymarketTradingStore(
    useShallow(({ pendingRedemptions }) =>
      // Most of the time nothing is, and this is asked with every price.
      pendingRedemptions.size === 0
        ? []
        : positions.flatMap(({ id, conditionId = '', tokenId = '' }) =>
            pendingRedemptions.get(generateRedemptionKey(conditionId, tokenId))?.phase === 'confirming'
              ? id
              : [],
          ),
    ),
  );

const LINGERS_MS = 1000;

/** With those that were among them a moment ago: a payout is confirmed just before its position goes. */
function useLingering(ids: readonly string[]): readonly string[] {
  const [known, setKnown] = useState(ids);
  if (ids.some((id) => !known.includes(id))) setKnown([...known, ...ids]);
  useEffect(() => {
    const timer = setTimeout(() => setKnown(ids), LINGERS_MS);
    return () => clearTimeout(timer);
  }, [ids]);
  return known;
}
