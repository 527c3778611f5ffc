import { useEffect, useEffectEvent, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getReadState, type Read } from '@/core/query/readState';
import { createPersonStore } from '@/core/stores/createStore';
import { useBuyer } from '@/core/trading/purchases/buyer';
import { isAccountBlocked } from '@/core/trading/purchases/purchaseStore';
import { hasJustTraded } from '@/core/trading/tradeRefetch';
import { generateRedemptionKey, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { usePositionsPriceStore } from '@/features/positions/prices/positionPrices';
import type { PortfolioDataStatus } from '../header/headerRecords';
import { isAmountKnown } from '../header/shownAmount';
import {
  canBePayout,
  describeMoney,
  hasNewMoney,
  haveBothMoved,
  haveSharesCome,
  type Money,
  staysTheSame,
} from './moneyForms';
import type { PortfolioCashReading } from './usePortfolioCash';

/** By what the portfolio shows: the last cash and positions that belong together. */
const useMoneyStore = createPersonStore<Readonly<Record<string, Money>>>(() => ({}));

/** After each look at both sides. The last one is for its answers to arrive here. */
const PAUSES_MS = [1500, 500];
/** So late, the backend has heard of what was traded before the first look. */
const PAUSES_AT_FIRST_MS = [1500, 2000, 500];
/** Where something was traded, or is being bought, its shares will come, however late the backend hears of them. */
const PAUSES_AFTER_TRADE_MS = [1500, 2500, 4000, 7000, 14_000, 500];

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
  { cash, positions, reads, isActive, readPositions }: MoneyReading,
) {
  const settled = useMoneyStore((moments) => moments[selection]);
  const { inOrders, isKept, status } = cash;
  const isKnown = isAmountKnown(status) && !isKept && getReadState(reads) === 'complete';
  const read: Money | undefined =
    isKnown && inOrders !== undefined ? { cash: cash.cash, inOrders, positions } : undefined;
  const description = read && describeMoney(read);
  const collecting = useCollecting(positions);
  const isCollecting = collecting.length > 0;
  const buyer = useBuyer();

  /** Whether there is nothing to wait for. */
  const settle = useEffectEvent((isLastWord = false): boolean => {
    const last = useMoneyStore.getState()[selection];
    if (!read) return true;
    const { prices } = usePositionsPriceStore.getState();
    const isSettled = last
      ? staysTheSame(last, read, prices) || hasNewMoney(last, read, prices)
      : // Nobody knows whether the cash has the payout already, or the list what was bought.
        !isCollecting && !hasJustTraded();
    // A payout that has come ends by itself, with its shares.
    const isWaiting = last !== undefined && isCollecting && canBePayout(last, read, collecting);
    if (!isSettled && (!isLastWord || isWaiting)) return false;
    if (last?.positions !== positions || describeMoney(last) !== description) {
      useMoneyStore.setState({ [selection]: read });
    }
    return true;
  });
  const getPauses = useEffectEvent(() => {
    const last = useMoneyStore.getState()[selection];
    if (!last) return PAUSES_AT_FIRST_MS;
    if (read && (haveBothMoved(last, read) || haveSharesCome(last, read))) return PAUSES_MS;
    const isBuying = buyer !== undefined && isAccountBlocked(buyer.account);
    const hasTraded = isCollecting || isBuying || hasJustTraded() || (read && read.inOrders < last.inOrders);
    return hasTraded ? PAUSES_AFTER_TRADE_MS : PAUSES_MS;
  });
  const readAgain = useEffectEvent(() => Promise.allSettled([cash.refetch(), readPositions()]));

  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read is the reason, not an input
  useEffect(() => void settle(), [positions]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was read is the reason, not an input
  useEffect(() => {
    if (settle() || !isActive) return;
    let isOver = false;
    void (async () => {
      for (const pause of getPauses()) {
        await readAgain();
        await new Promise((resolve) => setTimeout(resolve, pause));
        if (isOver) return;
      }
      settle(true);
    })();
    return () => {
      isOver = true;
    };
  }, [selection, description, isActive, isCollecting]);

  // What has been sold or collected is in play no more, also while its dollars are awaited.
  const leaving = useLingering(collecting);
  const gone = (settled?.positions ?? []).flatMap(({ id }) =>
    positions.some((position) => position.id === id) ? [] : id,
  );
  const unsettled: PortfolioDataStatus = isAmountKnown(status) ? 'loading' : status;
  return {
    cash: settled ? { ...settled, status } : { cash: 0, inOrders: undefined, status: unsettled },
    positions: settled?.positions ?? positions,
    collecting: [...leaving, ...gone],
  };
}

/** The ids of the positions whose payout is on its way. */
const useCollecting = (positions: readonly PredictionPosition[]): readonly string[] =>
  usePolymarketTradingStore(
    useShallow(({ pendingRedemptions }) =>
      positions.flatMap(({ id, conditionId = '', tokenId = '' }) =>
        pendingRedemptions.get(generateRedemptionKey(conditionId, tokenId))?.phase === 'confirming' ? id : [],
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
