import { usualLimit } from '@sandbox/services/predictions/purchases/purchaseOffers.ts';
import { bookOf } from '@sandbox/world/markets/quotes.ts';
import { allEvents, isTrading } from '@sandbox/world/markets/world.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { type Steering, steerMoney } from '@sandbox/world/money/steering.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useHyperliquidAgentStore } from '@/core/hyperliquid/agent/agentStore';
import { useMPCHyperliquidAgent } from '@/core/hyperliquid/agent/useMPCHyperliquidAgent';
import { getVenueCashInOrders } from '@/core/predictions/accounts/positionsAndCash';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useUnifiedTrading } from '@/core/trading/orders/useUnifiedTrading';
import {
  type PredictionPurchaseInputs,
  usePredictionPurchase,
} from '@/core/trading/purchases/usePredictionPurchase';
import { PredictionPurchaseRecoveryHost } from './PredictionPurchaseRecoveryHost';

/** A buy screen without its view. Ada has $75 on Polymarket and $40 on Hyperliquid. */
export async function openBuy(
  changes: Partial<PredictionPurchaseInputs> = {},
  steering: Partial<Steering> = {},
) {
  // Always the same books, standing still, so that a quote's figures can be compared with the ledger's.
  const openedAt = Date.parse('2026-03-02T12:00:00Z');
  const began = performance.now();
  jest.spyOn(Date, 'now').mockImplementation(() => openedAt + Math.round(performance.now() - began));
  const { sandbox, person } = await startTestApp({ now: () => openedAt });
  steerMoney(sandbox, { stageMs: 0, preparationMs: 600_000, ...steering });
  steerHabits(sandbox, []);
  useHyperliquidAgentStore.getState().reset();
  const platform = changes.platform ?? 'polymarket';
  const market = allEvents(sandbox)
    .filter((event) => event.platform === platform && event.odds.kind !== 'game')
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one) && one.event.endsAt > openedAt + 86_400_000);
  if (!market) throw new Error('No market is open');
  const outcome =
    platform === 'polymarket'
      ? { outcomeTokenId: market.tokenIds[1] }
      : { outcome: 'NO' as const, hip4OutcomeId: market.outcomeId };
  const maxOrderPrice = usualLimit(bookOf(market, 1, openedAt).asks[0]?.price);
  const inputs = {
    platform,
    marketId: market.conditionId,
    ...outcome,
    amountUsd: '10',
    maxOrderPrice,
    ...changes,
  };
  const requests = jest.spyOn(sandbox, 'fetch');
  const view = await renderAppHook(
    (given: PredictionPurchaseInputs) => {
      PredictionPurchaseRecoveryHost();
      const { hasAgent, isAgentReady } = useMPCHyperliquidAgent();
      const cash = usePredictionCashBalance(true).data;
      const cashInOrders = getVenueCashInOrders(cash);
      const { placeOrder } = useUnifiedTrading('polymarket');
      return {
        cash: cash?.availableTotalUsd,
        cashInOrders,
        isAgentReady,
        placeOrder,
        ...usePredictionPurchase({ cashInOrders, ...given, bootstrapHip4Agent: !hasAgent }),
      };
    },
    { initialProps: inputs },
  );
  const { result } = view;
  return Object.assign(view, {
    market,
    /** A bid of so many dollars at a price at which nobody sells: it rests, and holds them. */
    async bid(dollars: number) {
      const { conditionId, tokenIds } = market;
      const named = { marketId: conditionId, conditionId, outcomeTokenId: tokenIds[1], outcomeIndex: 1 };
      const bid = { ...named, side: 0, size: dollars * 100, price: 0.01, strategy: 'LIMIT' } as const;
      return act(() => result.current.placeOrder(bid));
    },
    change: (next: Partial<PredictionPurchaseInputs>) => view.rerender({ ...inputs, ...next }),
    sent: () =>
      requests.mock.calls.filter(([request]) => (request as Request).url.endsWith('/purchases/execute'))
        .length,
    ledgerCash() {
      const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
      return Number(polymarket.total + hyperliquid.total) / 1e6;
    },
    quoted: () =>
      waitFor(() => {
        if (!result.current.quote) throw result.current.error ?? new Error('No quote yet');
        return result.current.quote;
      }),
    /** Gives the status, or what was thrown. */
    slide: () => result.current.execute().catch((error: unknown) => error),
    filled: () =>
      waitFor(() => {
        const { intent } = result.current;
        if (intent?.state !== 'filled' || !intent.result) throw new Error(`Still ${intent?.state}`);
        return intent.result;
      }),
  });
}
