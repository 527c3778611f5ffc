import {
  backend,
  bodyOf,
  createRepeats,
  digest,
  type Json,
  needText,
  notFound,
  Refusal,
} from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { findMarket, findToken, quoteOf } from '../../../world/markets/world.ts';
import { addressesOf } from '../../../world/money/holdings.ts';
import type { TypedData } from '../../../world/money/signatures.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { profileOf } from '../../../world/people/profiles.ts';
import {
  type Order,
  type OrderRequest,
  placeOrder,
  positionsOf,
  redeem,
  venueAccountOf,
} from '../../../world/venue/venueAccount.ts';
import {
  approvalsToSign,
  loginToSign,
  needSignature,
  orderToSign,
} from '../../../world/venue/venueSigning.ts';

/** Trading on the venue with the backend's help: log in, set up, approve, order, redeem. */

const PATH = '/v1/predictions';
const QUOTE_LIFETIME = 60_000;
const ZERO = `0x${'0'.repeat(64)}`;

interface PreparedOrder {
  ownerId: string;
  request: OrderRequest;
  orderType: string;
  typedData: TypedData;
}

const prepared = defineState(() => ({
  orders: new Map<string, PreparedOrder>(),
  submissions: createRepeats<Order>(),
  /** Batches that wait for their signature, by nonce. */
  batches: new Map<string, { ownerId: string; typedData: TypedData; tokenId?: string }>(),
}));

export function venueTrading(sandbox: Sandbox): void {
  const venueWallet = (person: Person) => addressesOf(sandbox, person.id).venue;

  /** A batch of the deposit wallet to sign, kept until it is. */
  const prepareBatch = (person: Person, purpose: string, tokenId?: string) => {
    const wallet = venueWallet(person);
    const nonce = String(prepared(sandbox).batches.size);
    const deadline = String(Math.floor(sandbox.now() / 1000) + 3600);
    const typedData = approvalsToSign(wallet, nonce, deadline, purpose);
    prepared(sandbox).batches.set(nonce, { ownerId: person.id, typedData, ...(tokenId && { tokenId }) });
    return {
      typedData,
      nonce,
      deadline,
      proxyAddress: wallet,
      walletType: 'deposit',
      signatureMode: 'signTypedData',
    };
  };
  const signedBatch = async (person: Person, body: Json) => {
    const batch = prepared(sandbox).batches.get(String(body.nonce));
    if (batch?.ownerId !== person.id) throw notFound('This preparation');
    await needSignature(sandbox, person.id, batch.typedData, body.signature);
    return batch;
  };

  backend(sandbox, (routes) => {
    routes.post(`${PATH}/auth`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { address } = await bodyOf(c);
      const signer = typeof address === 'string' ? address : addressesOf(sandbox, person.id).evm;
      return c.json({ typedData: loginToSign(signer, String(Math.floor(sandbox.now() / 1000))) });
    });
    routes.post(`${PATH}/auth/verify`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const typedData = loginToSign(needText(body, 'signerAddress'), String(body.timestamp));
      await needSignature(sandbox, person.id, typedData, body.signature);
      venueAccountOf(sandbox, person.id).isAuthorized = true;
      return c.json({ success: true });
    });

    routes.post(`${PATH}/setup/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { isDeployed } = venueAccountOf(sandbox, person.id);
      return c.json({
        proxyAddress: venueWallet(person),
        noSetupRequired: isDeployed,
        noUserSignatureRequired: true,
      });
    });
    routes.post(`${PATH}/setup/execute`, (c) => {
      const person = requireCaller(sandbox, c);
      const proxyAddress = venueWallet(person);
      venueAccountOf(sandbox, person.id).isDeployed = true;
      profileOf(sandbox, person).polymarketProxyAddress = proxyAddress;
      return c.json({ success: true, proxyAddress });
    });

    routes.post(`${PATH}/approvals/status`, (c) => {
      const { isApproved } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({
        approved: isApproved,
        needsApproval: !isApproved,
        nextAction: isApproved ? null : 'APPROVALS_REQUIRED',
      });
    });
    routes.post(`${PATH}/approvals/prepare`, (c) => {
      const person = requireCaller(sandbox, c);
      if (venueAccountOf(sandbox, person.id).isApproved) return c.json(null);
      return c.json({ ...prepareBatch(person, 'approvals'), approvalType: 'deposit_wallet_batch' });
    });
    routes.post(`${PATH}/approvals/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      await signedBatch(person, body);
      venueAccountOf(sandbox, person.id).isApproved = true;
      return c.json({ success: true, hash: `0x${digest('approvals', person.id, body.nonce)}` });
    });

    routes.post(`${PATH}/orders/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      return c.json(prepareOrder(sandbox, person, venueWallet(person), await bodyOf(c)));
    });
    routes.post(`${PATH}/orders/submit`, async (c) => {
      const person = requireCaller(sandbox, c);
      const key = c.req.header('x-idempotency-key');
      if (!key) throw new Refusal(400, 'INVALID_REQUEST', 'X-Idempotency-Key is required.');
      const body = await bodyOf(c);
      const hash = needText(body, 'hash');
      const preparation = prepared(sandbox).orders.get(hash);
      if (preparation?.ownerId !== person.id) throw notFound('This prepared order');
      await needSignature(sandbox, person.id, preparation.typedData, body.signature);
      const { made } = prepared(sandbox).submissions.once(person.id, key, hash, () =>
        placeOrder(sandbox, person.id, preparation.request, preparation.orderType === 'GTC'),
      );
      return c.json({ ...orderRecord(made), orderHash: hash });
    });
    routes.post(`${PATH}/orders/cancel`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { orderIds, orderId } = await bodyOf(c);
      const wanted: unknown[] = Array.isArray(orderIds) ? orderIds : [orderId];
      const live = venueAccountOf(sandbox, person.id).orders.filter(
        ({ id, status }) => status === 'LIVE' && wanted.includes(id),
      );
      for (const order of live) order.status = 'CANCELLED';
      return c.json({ success: true, cancelled: live.map(({ id }) => id) });
    });
    routes.get(`${PATH}/orders/matches`, (c) => {
      const { orders } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      return c.json({ matches: orders.filter(({ filled }) => filled > 0).map(orderRecord) });
    });
    routes.get(`${PATH}/orders`, (c) => {
      const { orders } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      return c.json(orders.filter(({ status }) => status === 'LIVE').map(orderRecord));
    });
    routes.get(`${PATH}/orders/:id`, (c) => {
      const { orders } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      const order = orders.find(({ id }) => id === c.req.param('id'));
      if (!order) throw notFound('This order');
      return c.json(orderRecord(order));
    });

    routes.get(`${PATH}/positions`, (c) => {
      const person = requireCaller(sandbox, c);
      const held = positionsOf(sandbox, person.id).filter(({ shares }) => shares > 0);
      return c.json(
        held.map(({ tokenId, place: { market, outcome }, shares, cost }) => {
          const { price } = quoteOf(sandbox, market);
          const current = outcome === 0 ? price : 1 - price;
          return {
            proxyWallet: venueWallet(person),
            asset: tokenId,
            conditionId: market.conditionId,
            size: shares,
            avgPrice: cost / shares,
            curPrice: current,
            currentValue: shares * current,
            title: market.question,
            slug: market.slug,
            eventSlug: market.event.slug,
            outcome: market.outcomes[outcome],
            outcomeIndex: outcome,
            negativeRisk: market.negRisk,
          };
        }),
      );
    });
    routes.post(`${PATH}/redeem/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      const tokenId = needText(await bodyOf(c), 'tokenId');
      const position = positionsOf(sandbox, person.id).find(
        (one) => one.tokenId === tokenId && one.shares > 0,
      );
      if (!position) throw notFound('This position');
      return c.json(prepareBatch(person, `redeem ${tokenId}`, tokenId));
    });
    routes.post(`${PATH}/redeem/execute`, async (c) => {
      const person = requireCaller(sandbox, c);
      const batch = await signedBatch(person, await bodyOf(c));
      if (!batch.tokenId) throw notFound('This redemption');
      return c.json({ success: true, hash: redeem(sandbox, person.id, batch.tokenId).hash });
    });
  });
}

const orderRecord = (order: Order): Json => ({
  orderId: order.id,
  status: order.status,
  tokenId: order.tokenId,
  side: order.side,
  price: order.price,
  originalShares: order.shares,
  matchedShares: order.filled,
  createdAt: new Date(order.createdAt).toISOString(),
});

function prepareOrder(sandbox: Sandbox, person: Person, wallet: string, body: Json): Json {
  const market = findMarket(sandbox, String(body.marketId ?? ''));
  const outcome = body.outcomeIndex === 1 ? 1 : 0;
  const tokenId = typeof body.tokenId === 'string' ? body.tokenId : market?.tokenIds[outcome];
  const place = tokenId ? findToken(sandbox, tokenId) : undefined;
  if (!tokenId || !place) throw notFound('This market');
  const side = String(body.side).toUpperCase() === 'SELL' ? 'SELL' : 'BUY';
  const price = Number(body.price);
  const shares = body.usdcAmount === undefined ? Number(body.size) : Number(body.usdcAmount) / price;
  if (!(price > 0 && price < 1) || !(shares > 0)) {
    throw new Refusal(400, 'INVALID_REQUEST', 'The order needs a price between 0 and 1 and a size.');
  }
  const request: OrderRequest = { tokenId, side, price, shares: Math.floor(shares * 100) / 100 };
  const [cash, tokens] = [request.shares * price, request.shares].map((value) =>
    String(Math.round(value * 1e6)),
  );
  const orderData = {
    salt: BigInt(`0x${digest('salt', person.id, sandbox.now(), request).slice(0, 12)}`).toString(),
    maker: wallet,
    signer: wallet,
    tokenId,
    makerAmount: side === 'BUY' ? cash : tokens,
    takerAmount: side === 'BUY' ? tokens : cash,
    side: side === 'BUY' ? 0 : 1,
    signatureType: 3,
    timestamp: String(sandbox.now()),
    metadata: ZERO,
    builder: ZERO,
  };
  const { typedData, hash } = orderToSign(orderData, place.market.negRisk);
  const orderType = typeof body.orderType === 'string' ? body.orderType : 'FAK';
  prepared(sandbox).orders.set(hash, { ownerId: person.id, request, orderType, typedData });
  const preview = {
    executable: true,
    quoteId: hash,
    quotedAtMs: sandbox.now(),
    expiresAtMs: sandbox.now() + QUOTE_LIFETIME,
  };
  const pricePerShareWei = String(Math.round(price * 1e6));
  return {
    typedData,
    orderData,
    hash,
    pricePerShareWei,
    orderType,
    ...(body.includePreview === true && { preview }),
  };
}
