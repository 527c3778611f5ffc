import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import type { Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { type Hip4BuyInputActionPayload, openHip4BuyInputAction } from '@/features/trade/hip4Buy';
import { asksToSignIn } from '@/features/trade/predictionBuy';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';

interface TradeOptions {
  orderType?: Hip4BuyInputActionPayload['initialOrderType'];
  limitPrice?: number;
}

/** Opens the trade entry for a side of the outcome that the page is about. */
export function createTradeOpener(
  event: Hip4Event,
  market: Hip4OutcomeMarket | undefined,
  prices: { yesPrice: number; noPrice: number },
) {
  return (side: Hip4SideName, action: 'buy' | 'sell' = 'buy', options: TradeOptions = {}): void => {
    if (!market) return;
    const { outcomeId, quoteAsset, sideNames, yesCoin, noCoin } = market;
    const payload: Hip4BuyInputActionPayload = {
      ...prices,
      eventTitle: event.title,
      outcomeId,
      side,
      action,
      quoteAsset,
      sideNames,
      yesCoin,
      noCoin,
      initialOrderType: options.orderType,
      initialLimitPrice: options.limitPrice,
    };
    // The page stays under the finger for a moment: a double tap opens one entry.
    runGuarded(DOUBLE_TAP_MS, () => asksToSignIn() || openHip4BuyInputAction(payload));
  };
}
