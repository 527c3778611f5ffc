import { useAuth } from '@/core/auth/AuthProvider';
import type { Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getHip4SidePrices } from '@/core/hyperliquid/catalog/sidePrices';
import { useRecentTrades } from '@/core/hyperliquid/marketData/queries';
import { filterHip4UserFills } from '@/core/hyperliquid/orders/hip4Activity';
import { encodeHip4Outcome, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { useHyperliquidRealtime } from '@/core/hyperliquid/realtime/useHyperliquidRealtime';
import { useSpotRealtime } from '@/core/hyperliquid/realtime/useSpotRealtime';
import { useUserActivityState, useUserSpotState } from '@/core/hyperliquid/userState/queries';
import { useTranslation } from '@/ui/language';
import { getHip4PositionValue } from '../trade/hip4Order';
import { useSettlementCheck } from '../useSettlementCheck';
import { useOutcomeBook } from './book/useOutcomeBook';
import { getBookDepth } from './bookLevels';
import type { ActivityEntry } from './evidence/ActivityList';
import { useSpotChangePercent, useSpotProbability } from './livePrices';
import { getSettledPrices } from './settlement';

/** Everything that moves about one outcome: its prices, book and trades, and what the person holds of it. */
export function useOutcomeFacts(market: Hip4OutcomeMarket | undefined, isActive: boolean) {
  const { t } = useTranslation();
  const { isAuthenticated, walletInfo } = useAuth();
  const userAddress = (isAuthenticated && walletInfo?.bnbAddress) || undefined;
  const { outcomeId = null, yesCoin = null, noCoin = null } = market ?? {};
  const ofUser = { enabled: isActive };

  useSpotRealtime({ coin: yesCoin, userAddress, enabled: isActive });
  useHyperliquidRealtime({
    tradesCoin: yesCoin,
    subscribeTrades: true,
    userAddress,
    subscribeUserPerps: false,
    enabled: isActive,
  });

  const settled = market && getSettledPrices(market);
  const listed = market && getHip4SidePrices(market);
  const live = {
    yes: useSpotProbability(yesCoin, listed?.yes),
    no: useSpotProbability(noCoin, listed?.no),
  };
  const { yes: yesPrice, no: noPrice } = settled ?? live;
  const isOutOfRange = [live.yes, live.no].some((price) => price <= 0 || price >= 1);
  const change = useSpotChangePercent(yesCoin, listed?.yes);
  const book = useOutcomeBook(outcomeId, isActive);
  useSettlementCheck(isActive && !settled && (isOutOfRange || book.state === 'empty'));

  const trades = useRecentTrades(yesCoin);
  const publicTrades = (trades.data ?? []).map(({ tid, hash, side, px, sz }): ActivityEntry => {
    const words = { B: t('hip4.activity.buy', 'Buy'), A: t('hip4.activity.sell', 'Sell') };
    return {
      id: String(tid ?? hash),
      orderSide: side && words[side],
      price: Number(px),
      size: Number(sz),
    };
  });
  const activity = useUserActivityState(userAddress, [], ofUser);
  const fills =
    outcomeId === null
      ? []
      : filterHip4UserFills(activity.data?.fills, { outcomeIds: [outcomeId] }).map(
          ({ id, orderSide, price, size }): ActivityEntry => ({
            id,
            orderSide:
              orderSide === 'buy'
                ? t('hip4.activity.youBought', 'You bought')
                : t('hip4.activity.youSold', 'You sold'),
            price,
            size,
          }),
        );

  const spot = useUserSpotState(userAddress, ofUser);
  const holdingOf = (side: Hip4Side) =>
    outcomeId === null ? undefined : spot.data?.hip4BalancesByEncoding[encodeHip4Outcome(outcomeId, side)];
  const [yesHeld, noHeld] = [holdingOf('YES'), holdingOf('NO')];
  const [yesBalance, noBalance] = [yesHeld?.total ?? 0, noHeld?.total ?? 0];
  const hasPosition = yesBalance > 0 || noBalance > 0;
  const holding = { yesBalance, yesPrice, noBalance, noPrice };
  return {
    ...holding,
    yesPaid: getPaidPrice(yesHeld),
    noPaid: getPaidPrice(noHeld),
    change: settled ? undefined : change,
    book,
    bookDepth: book.state === 'ready' ? getBookDepth(book.yes, book.no) : Number.NaN,
    publicTrades,
    fills,
    /** What brings trades and fills, and what tells the position. */
    reads: { activity: [trades, activity], position: [spot] },
    hasPosition,
    /** In dollars; null without a position, or while its price is not known. */
    positionValue: hasPosition ? getHip4PositionValue(holding) : null,
  };
}

/** What one share cost, as far as the exchange tells. */
const getPaidPrice = ({ entryNtl, total } = { entryNtl: 0, total: 0 }): number =>
  entryNtl > 0 && total > 0 ? entryNtl / total : Number.NaN;
