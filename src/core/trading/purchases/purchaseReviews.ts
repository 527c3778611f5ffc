import { useAuthStore } from '@/core/auth/authStore';
import { readTokenCall } from '@/core/chains/evm/readTokenCall';
import {
  type DepositWalletTypedData,
  normalizeDepositWalletTypedData,
} from '@/core/chains/venue/depositWallet';
import { compareTrade, reviewOrder } from '@/core/chains/venue/orderReviews';
import {
  buildPolymarketOrderTypedData,
  type PolymarketOrderToSign,
} from '@/core/chains/venue/orderTypedData';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { describeCall, reviewBatch } from '@/core/chains/venue/walletReviews';
import { smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PreparedHip4Action } from '@/core/hyperliquid/clients';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { DOLLAR, needUnits, reviewUnits } from '../cash/reviewMoney';
import { reviewExchangeAction } from './exchangeReview';
import { reviewHip4Order } from './hip4OrderReview';
import type { PurchaseWish } from './preparePurchase';

/** What each signature of a purchase may do: buy the chosen outcome for the amount that was asked for, and pay for that. */

/** Of the units of a review, one millionth of a dollar. */
const MICRO = 100n;

/** The sponsored first prediction costs no more than the budget that it is given. */
const WELCOME_BUDGET = (DOLLAR * 11n) / 10n;

export function reviewPurchase({ terms }: PredictionPurchasePreparation, wish: PurchaseWish, owner: string) {
  const venueWallet = useAuthStore.getState().user?.polymarketProxyAddress;
  const most = wish.welcome ? WELCOME_BUDGET : needUnits(wish.amountUsd);
  // The review shows the price limit of the quote. One that the screen asked for holds as well.
  const [shown, asked] = [needUnits(terms.maximumPrice), reviewUnits(wish.maxOrderPrice)];
  const price = asked ? smallerOf(asked, shown) : shown;
  const moved = terms.funding ? smallerOf(needUnits(terms.funding.debitUsd), mostMoved(most)) : 0n;
  return {
    order: reviewOrder<TypedDataToSign>({
      subject: 'purchase',
      makers: [venueWallet, owner, wish.welcome?.accountId.replace('managed:', '')],
      compare: (order) =>
        compareTrade(order, {
          side: 0,
          tokenId: wish.outcomeTokenId,
          most: most / MICRO,
          price: price / MICRO,
        }),
    }),
    venueTransfer: reviewBatch<TypedDataToSign>({
      subject: 'purchase funding',
      wallet: venueWallet,
      compare(calls) {
        const [call, ...more] = calls;
        const transfer = readTokenCall(call?.data ?? '');
        const isPlain =
          transfer?.does === 'transfer' &&
          more.length === 0 &&
          sameEvmAddress(call?.to, POLYMARKET_CONTRACTS.PUSD) &&
          BigInt(call?.value ?? 0) === 0n;
        if (!isPlain) return calls.map(describeCall);
        return [transfer.amount > moved / MICRO && `moves ${transfer.amount} instead of ${moved / MICRO}`];
      },
    }),
    exchangeAction: reviewExchangeAction(wish, owner, moved),
    hip4Order: reviewHip4Order(wish, terms, most, price),
  };
}

/** Looks at everything that a purchase has signed before the first signature, so that none is given in vain. */
export async function passAll(
  { authorizations }: PredictionPurchasePreparation,
  reviews: ReturnType<typeof reviewPurchase>,
): Promise<void> {
  for (const entry of authorizations) {
    switch (entry.kind) {
      case 'polymarket_target_order':
        await reviews.order.pass(
          buildPolymarketOrderTypedData(entry.orderData as unknown as PolymarketOrderToSign),
        );
        break;
      case 'polymarket_source_transfer':
        // As it will be signed: what may be left out is filled in.
        await reviews.venueTransfer.pass(
          normalizeDepositWalletTypedData(entry.typedData as DepositWalletTypedData),
        );
        break;
      case 'hip4_target_order':
        await reviews.hip4Order.pass(entry.action as unknown as PreparedHip4Action);
        break;
      default:
        await reviews.exchangeAction.pass(
          (entry.kind === 'hip4_send_asset' ? entry.action.typedData : entry.typedData) as TypedDataToSign,
        );
    }
  }
}

/**
 * Moving cash to the other pocket may cost something beside what the purchase needs, and bridges have a smallest amount.
 * But nobody moves all that they have for a small purchase, whatever its terms say.
 */
const mostMoved = (needed: bigint): bigint => needed + needed / 10n + 5n * DOLLAR;
