/*
 * Joins the order builders to the trading account and hands a screen what it needs to bet, sell
 * and enable trading. Both actions build a request first, so bad input fails before anything is
 * sent, and then share one path that places the order, records it and refreshes what depends on
 * it. The idempotency key and the submission callback come from the caller and travel with the
 * request.
 */
import { track } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { noteOwner } from '@/core/session/owner';
import { useCashElsewhere } from '@/core/trading/cash/useCashElsewhere';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import { useLinkedPredictionAccountBalance } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import type { UnifiedOrderRequest, UnifiedOrderResult } from '@/core/trading/orders/unifiedOrder';
import { useUnifiedTrading } from '@/core/trading/orders/useUnifiedTrading';
import { PredictionSelfExcludedError } from '@/core/trading/selfExclusion';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { refetchAfterOrder } from '@/features/trade/order/afterOrder';
import { buildUpOrDownBuyOrder, buildUpOrDownSellOrder, type UpOrDownBet } from './roundOrder';

type Tracking = Pick<UnifiedOrderRequest, 'idempotencyKey' | 'onSubmissionStarted'>;

interface UpOrDownSale {
  market: UpOrDownMarket;
  side: UpOrDownSide;
  shares: number;
}

/** Bets on rounds and sells them, from the account that trades. An answer is not yet a fill. */
export function usePlaceUpOrDownBet() {
  const { isAuthenticated } = useAuth();
  const { placeOrder } = useUnifiedTrading('polymarket');
  const setup = useUnifiedTradingSetup('polymarket', { enabled: isAuthenticated });
  const linked = useLinkedPredictionAccountBalance({ scope: 'trading', enabled: isAuthenticated });
  const isLinked = linked.account !== null;
  // Looked up only for somebody signed in who trades without a linked account.
  const cashElsewhere = useCashElsewhere(isAuthenticated && !isLinked);

  async function send(order: UnifiedOrderRequest, facts: object): Promise<UnifiedOrderResult> {
    // Taken before the wait, so that the answer can be matched to whoever placed the order.
    const owner = noteOwner();
    const result = await placeOrder(order);
    // The caller still gets the answer, but nothing is tracked or refetched once somebody else is
    // signed in.
    if (!owner.isCurrent()) return result;
    const market_id = order.conditionId;
    void track('flow_submitted', { flow: 'up_or_down', outcome: 'submitted', market_id, ...facts });
    refetchAfterOrder(owner);
    return result;
  }

  return {
    /** Throws, before anything is sent, for a bet that can't be placed. */
    async placeBet({ idempotencyKey, onSubmissionStarted, ...bet }: UpOrDownBet & Tracking) {
      // The method is async, so this reaches the caller as a rejected promise.
      if (!setup.canOpenPositions) throw new PredictionSelfExcludedError();
      // Without a slippage the builder uses 5 percent: 5 dollars at 0.55, on a grid of 0.01, give
      // a limit of 0.57 and a size of 9.09 shares.
      const order = { ...buildUpOrDownBuyOrder(bet), idempotencyKey, onSubmissionStarted };
      return send(order, { trade_action: 'buy', outcome_side: bet.side, amount_usd: bet.amount });
    },
    /** Also for somebody who has excluded themselves: they can always leave. */
    async sellPosition({ market, side, shares, ...tracking }: UpOrDownSale & Tracking) {
      const order = { ...buildUpOrDownSellOrder(market, side, shares), ...tracking };
      // The size that was ordered, not the one asked for: 12.349 shares go out as 12.34.
      return send(order, { trade_action: 'sell', outcome_side: side, share_count: order.size });
    },
    accountId: linked.account?.accountId ?? MANAGED_ACCOUNT_ID,
    isTradingEnabled: isLinked || setup.isEnabled,
    canOpenPositions: setup.canOpenPositions,
    /** Something stands in the way that `enableTrading` clears. */
    needsApproval: !isLinked && (setup.state === 'needs_setup' || setup.state === 'not_connected'),
    isEnabling: setup.isEnabling,
    enableTrading: () => setup.enableTrading(),
    /** Dollars as text; null while it is not known. */
    polymarketBalance: (isLinked ? linked.balance : setup.balance) ?? null,
    cashElsewhere,
  };
}
