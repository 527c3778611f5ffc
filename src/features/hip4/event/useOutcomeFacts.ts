import { useAuth } from '@/core/auth/AuthProvider';
import { useRecentTrades } from '@/core/hyperliquid/marketData/queries';
import { filterHip4UserFills } from '@/core/hyperliquid/orders/hip4Activity';
import { encodeHip4Outcome, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { useHyperliquidRealtime } from '@/core/hyperliquid/realtime/useHyperliquidRealtime';
import { useSpotRealtime } from '@/core/hyperliquid/realtime/useSpotRealtime';
import { useUserActivityState, useUserSpotState } from '@/core/hyperliquid/userState/queries';
import { useTranslation } from '@/ui/language';
import type { Hip4OutcomeMarket } from '../catalog/hip4Event';
import { getHip4PositionValue } from '../trade/hip4Order';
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
  const live = {
    yes: useSpotProbability(yesCoin, market?.yesPrice),
    no: useSpotProbability(noCoin, market?.noPrice),
  };
  const { yes: yesPrice, no: noPrice } = settled ?? live;
  const change = useSpotChangePercent(yesCoin, market?.yesPrice);
  const book = useOutcomeBook(outcomeId, isActive);

  const { data: trades } = useRecentTrades(yesCoin);
  const publicTrades = (trades ?? []).map(({ tid, side, px, sz }): ActivityEntry => {
    const orderSide = side === 'B' ? t('hip4.activity.buy', 'Buy') : t('hip4.activity.sell', 'Sell');
    return { id: String(tid), orderSide, price: Number(px), size: Number(sz) };
  });
  const { data: activity } = useUserActivityState(userAddress, [], ofUser);
  const fills =
    outcomeId === null
      ? []
      : filterHip4UserFills(activity?.fills, { outcomeIds: [outcomeId] }).map(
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

  const { data: spot } = useUserSpotState(userAddress, ofUser);
  const sharesOf = (side: Hip4Side) =>
    outcomeId === null ? 0 : (spot?.hip4BalancesByEncoding[encodeHip4Outcome(outcomeId, side)]?.total ?? 0);
  const [yesBalance, noBalance] = [sharesOf('YES'), sharesOf('NO')];
  const hasPosition = yesBalance > 0 || noBalance > 0;
  const holding = { yesBalance, yesPrice, noBalance, noPrice };
  return {
    ...holding,
    change: settled ? undefined : change,
    book,
    bookDepth: book.state === 'ready' ? getBookDepth(book.yes, book.no) : Number.NaN,
    publicTrades,
    fills,
    hasPosition,
    /** In dollars; null without a position, or while its price is not known. */
    positionValue: hasPosition ? getHip4PositionValue(holding) : null,
  };
}
