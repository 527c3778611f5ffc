/*
 * Quotes purchases for the app and later turns a quote's signature into the order to pay.
 * `quoteForKit` stores each quote with its wallet under the quote's id and hands that id out as
 * the signature. `orderToPay` looks it up again and checks its owner, its age and the session's
 * order, so a frame never has to send amounts or a wallet. A quote must have been given out before
 * it can be paid.
 */
import { type Json, Refusal } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { currenciesOf } from '../../../world/ramp/rampCatalogue.ts';
import { openRampCheckout, type RampOrder } from '../../../world/ramp/rampOrders.ts';
import { isSamePurchase, quoteRampPurchase, type RampQuote } from '../../../world/ramp/rampQuotes.ts';
import { rampSteering } from '../../../world/ramp/rampSteering.ts';
import { isProvenGuest, type KitCaller } from './kitSessions.ts';

/** What a guest may pay before they have shown who they are. */
const GUEST_LIMIT = 200;

interface KitQuote {
  quote: RampQuote;
  walletAddress: string;
}

const quotes = defineState(() => new Map<string, KitQuote>());

/**
 * Anything that isn't an object reads as an empty one, so a request with missing parts doesn't
 * fail while its nested fields are read.
 */
const recordOf = (value: unknown): Json =>
  typeof value === 'object' && value !== null ? (value as Json) : {};
const codeOf = (side: unknown): string => String(recordOf(recordOf(side).asset).code);

/** A quote as the app's checkout gets it. Its signature is all that the payment frames need. */
export function quoteForKit(sandbox: Sandbox, caller: KitCaller, origin: string, request: Json): Json {
  const { source, destination, wallet, paymentMethod } = request;
  const { ownerId, order } = caller;
  const code = codeOf(destination);
  // The network isn't part of the request but is looked up by the code in lower case, so 'ETH'
  // finds a currency listed as 'eth'. For an unknown code it stays undefined.
  const quote = quoteRampPurchase(sandbox, ownerId, {
    provider: 'moonpay',
    cryptoCurrency: code,
    network: currenciesOf('moonpay').find((currency) => currency.code === code.toLowerCase())?.network,
    fiatCurrency: codeOf(source),
    fiatAmount: recordOf(source).amount,
    paymentMethod: recordOf(paymentMethod).type,
  });
  const walletAddress = String(recordOf(wallet).address ?? '');
  if (walletAddress === '') throw new Refusal(400, 'bad_request', 'A wallet is required.');
  // A session that is bound to an order may only get quotes for the same purchase and wallet,
  // because `orderToPay` puts the new quote on that very order.
  if (order && !(isSamePurchase(order.quote, quote) && order.walletAddress === walletAddress)) {
    throw new Refusal(422, 'unprocessable_entity', 'This checkout is for another purchase.');
  }
  // Only now can the signature be paid; a request refused above leaves nothing behind.
  quotes(sandbox).set(quote.id, { quote, walletAddress });

  // The limit itself is still allowed: an unproven guest without an account may pay 200, but 201
  // comes back as not executable, with the address of the challenge. Connecting an account or
  // proving who they are lifts this for the next quote.
  const isAboveLimit =
    caller.isGuest &&
    !caller.isConnected &&
    quote.fiatAmount > GUEST_LIMIT &&
    !isProvenGuest(sandbox, ownerId);
  return {
    signature: quote.id,
    executable: !isAboveLimit,
    ...(isAboveLimit && {
      challenge: { url: `${origin}/moonpay/challenge#flow=guest_checkout_limit_upgrade` },
    }),
    source: { asset: { code: quote.fiatCurrency }, amount: String(quote.fiatAmount) },
    destination: { asset: { code: quote.currency.code.toUpperCase() }, amount: quote.cryptoAmount },
    fees: [{ amount: quote.fees.kept.toFixed(2) }],
    paymentDisclosures: disclosuresFor(sandbox, quote),
    paymentMethod: { type: quote.method.kind },
    wallet: { address: walletAddress },
    expiresAt: new Date(quote.expiresAt).toISOString(),
  };
}

/** What the person must have read, by where they live and what they buy. */
function disclosuresFor(sandbox: Sandbox, { ownerId, currency }: RampQuote) {
  // The order of the cases matters. In the US an unknown disclosure shows as version '2' of the
  // usual one; elsewhere it replaces the usual ones. So somebody in GB gets `new-disclosure` with
  // that steering, and an empty list without it.
  const { country, hasUnknownDisclosure } = rampSteering(sandbox, ownerId);
  if (country === 'US') return [{ id: 'us-transaction-finality', version: hasUnknownDisclosure ? '2' : '1' }];
  if (hasUnknownDisclosure) return [{ id: 'new-disclosure', version: '1' }];
  if (country === 'GB') return [];
  const isUnregulated = currency.token.symbol === 'USDT';
  return [{ id: isUnregulated ? 'eea-unregulated-stablecoin-risk' : 'eea-crypto-asset-risk', version: '1' }];
}

/** The order that a payment frame pays: the session's own, or a new one under the app's id. */
export function orderToPay(
  sandbox: Sandbox,
  { ownerId, order: bound }: KitCaller,
  signature: string,
  externalTransactionId: string,
): RampOrder | 'expired' {
  const known = quotes(sandbox).get(signature);
  // An unknown signature and somebody else's quote are refused alike.
  if (known?.quote.ownerId !== ownerId)
    throw new Refusal(422, 'unprocessable_entity', 'This offer was not found.');
  const { quote, walletAddress } = known;
  // Expiry is returned, not thrown, because the payment frame answers it by asking for a new
  // quote. A quote has already expired at the exact moment of `expiresAt`.
  if (quote.expiresAt <= sandbox.now()) return 'expired';
  if (bound && bound.partnerOrderId !== externalTransactionId) {
    throw new Refusal(422, 'unprocessable_entity', 'This checkout is for another purchase.');
  }
  const { currency, method, fiatCurrency, fiatAmount } = quote;
  // A bound session pays its existing order and opens no second one.
  const order =
    bound ??
    openRampCheckout(sandbox, ownerId, {
      provider: 'moonpay',
      quoteId: quote.id,
      cryptoCurrency: currency.code,
      network: currency.network,
      paymentMethod: method.id,
      fiatCurrency,
      fiatAmount,
      walletAddress,
      partnerOrderId: externalTransactionId,
    }).order;
  // What arrives is what was last on screen.
  if (order.paidAt === undefined) order.quote = quote;
  return order;
}
