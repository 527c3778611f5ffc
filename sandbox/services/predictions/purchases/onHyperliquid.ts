import { Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { accountOfPerson, ExchangeRefusal } from '../../../world/hyperliquid/accounts.ts';
import { fromMicro, ONE, toMicro, units } from '../../../world/hyperliquid/amounts.ts';
import { gatherPredictionCash } from '../../../world/hyperliquid/balances.ts';
import { outcomeSide } from '../../../world/hyperliquid/markets.ts';
import { costOf, placeOrder, sizeOf } from '../../../world/hyperliquid/orders.ts';
import type { TokenPlace } from '../../../world/markets/world.ts';
import type { Offer } from './purchaseOffers.ts';

/** What the backend does on the exchange for a purchase. */

export function setUpAccount({ authorizations }: Offer): void {
  try {
    for (const { apply } of authorizations) apply?.();
  } catch (error) {
    throw error instanceof ExchangeRefusal
      ? new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', error.message)
      : error;
  }
}

interface OutcomeOrder {
  place: TokenPlace;
  shares: number;
  limitPrice: number;
  /** The most that it may cost, in millionths of a dollar. */
  spend: bigint;
  cloid: string;
}

/** Buys whole shares with an order like any other of the account. Nothing, when the exchange refuses it. */
export function buyOutcome(sandbox: Sandbox, personId: string, wish: OutcomeOrder) {
  const account = accountOfPerson(sandbox, personId);
  const order = {
    market: outcomeSide(wish.place),
    isBuy: true,
    price: units(wish.limitPrice),
    size: units(Math.floor(wish.shares)),
    tif: 'Ioc' as const,
    cloid: wish.cloid,
  };
  gatherPredictionCash(sandbox, account, fromMicro(wish.spend));
  try {
    const { order: placed, fills } = placeOrder(sandbox, account, order);
    return { orderId: String(placed.oid), shares: Number(sizeOf(fills) / ONE), cost: toMicro(costOf(fills)) };
  } catch (error) {
    if (error instanceof ExchangeRefusal) return undefined;
    throw error;
  }
}
