/*
 * Takes an order from a quote to its placing. Prepare turns the body into a ticket, keeps it under
 * its hash and returns the data to sign; submit brings back the hash with a signature and an
 * idempotency key, and places that kept ticket. Preview reads the same body but keeps nothing.
 * Resting orders are filled on a tick of one second, so an order can change between two requests
 * that only read it.
 */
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
import { listInSomeForm } from '../../../world/forms.ts';
import { isTrading } from '../../../world/markets/world.ts';
import { hasHabit } from '../../../world/money/habits.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { recordDeed } from '../../../world/season/missions.ts';
import { countTail } from '../../../world/social/posts.ts';
import { answerWithoutOrder } from '../../../world/venue/missingOrders.ts';
import {
  belowMinimum,
  cancelTickets,
  findOrder,
  holdLateAnswer,
  type OrderTicket,
  orderRecord,
  prepareTicket,
  readOrder,
  submitTicket,
  submitUnderKey,
} from '../../../world/venue/orderTickets.ts';
import { fillRestingOrders } from '../../../world/venue/restingOrders.ts';
import {
  liveOrdersOf,
  type Order,
  toCash,
  venueAccountOf,
  walkBook,
} from '../../../world/venue/venueAccount.ts';
import { needSignature } from '../../../world/venue/venueSigning.ts';

const PATH = '/v1/predictions/orders';
/**
 * In milliseconds, so a quote usually lasts half a minute.
 */
const QUOTE_LIFETIME = 30_000;

/**
 * Tickets of all people share one map, which is why submit compares the holder. They stay after
 * use, so a repeated submit still finds its ticket and reaches the record of submissions.
 */
const state = defineState(() => ({
  tickets: new Map<string, OrderTicket>(),
  submissions: createRepeats<Json>(),
}));

/** The orders of a person's managed account: preview, prepare, submit, list, cancel. */
export function venueOrders(sandbox: Sandbox): void {
  const record = (order: Order) => orderRecord(sandbox, order);
  sandbox.onTick(1000, () => fillRestingOrders(sandbox));

  // The first missing step decides the answer: wallet, then authorization, then approvals. It is
  // asked at prepare and again at submit, because the account may have changed in between.
  function needReady(personId: string): void {
    const { isDeployed, isAuthorized, isApproved } = venueAccountOf(sandbox, personId);
    if (!isDeployed) throw new Refusal(409, 'SETUP_REQUIRED', 'This account has no deposit wallet yet.');
    if (!isAuthorized) throw new Refusal(403, 'PLATFORM_CREDS_MISSING', 'Platform authorization required.');
    if (!isApproved) throw new Refusal(409, 'APPROVALS_REQUIRED', 'Token approvals are missing.');
  }

  backend(sandbox, (routes) => {
    routes.post(`${PATH}/preview`, async (c) => {
      const person = requireCaller(sandbox, c);
      return c.json(previewOf(sandbox, person, await bodyOf(c)));
    });
    routes.post(`${PATH}/prepare`, async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      needReady(person.id);
      const ticket = prepareTicket(sandbox, person, person.id, body);
      const { typedData, orderData, hash, orderType, request } = ticket;
      state(sandbox).tickets.set(hash, ticket);
      return c.json({
        typedData,
        orderData,
        hash,
        pricePerShareWei: String(toCash(request.price)),
        orderType,
        ...(body.includePreview === true && { preview: previewOf(sandbox, person, body) }),
      });
    });
    routes.post(`${PATH}/submit`, async (c) => {
      const person = requireCaller(sandbox, c);
      const key = c.req.header('x-idempotency-key');
      if (!key) throw new Refusal(400, 'INVALID_REQUEST', 'X-Idempotency-Key is required.');
      const body = await bodyOf(c);
      const ticket = state(sandbox).tickets.get(needText(body, 'hash'));
      // An unknown hash has no holder and fails this comparison too, so it gets the same answer as
      // somebody else's ticket.
      if (ticket?.holder !== person.id) throw notFound('This prepared order');
      // Comes before the key is used, so a badly signed request does not use it up.
      await needSignature(sandbox, person.id, ticket.typedData, body.signature);
      // Placing, counting and recording all sit inside this callback, because a repeat under the
      // same key must not do them twice.
      const { made } = state(sandbox).submissions.once(person.id, key, ticket.hash, () => {
        const answer = submitUnderKey(sandbox, person, key, () => {
          needReady(person.id);
          return submitTicket(sandbox, person, ticket);
        });
        // A placed order carries the ticket's hash as its id. One that rests without a fill is not
        // counted as a trade here.
        const placed = venueAccountOf(sandbox, person.id).orders.find(({ id }) => id === ticket.hash);
        if (placed && placed.filled > 0) {
          countTail(sandbox, person, body.socialAttribution);
          recordDeed(sandbox, person.id, 'prediction_trade', placed.notional);
        }
        return answer;
      });
      // The order has been placed by now, so a delay or failure here affects the answer and not
      // the order.
      await holdLateAnswer(sandbox);
      return c.json(made);
    });
    routes.post(`${PATH}/cancel`, async (c) => {
      const person = requireCaller(sandbox, c);
      const { orderIds, orderId } = await bodyOf(c);
      // A list in orderIds wins over a single orderId.
      const ids = Array.isArray(orderIds) ? orderIds : [orderId];
      return c.json({ success: true, ...cancelTickets(sandbox, person.id, ids) });
    });
    routes.get(`${PATH}/matches`, (c) => {
      const { orders } = venueAccountOf(sandbox, requireCaller(sandbox, c).id);
      // Any fill is enough, whatever the order's status, so a partly filled live order can stand
      // here and in the list of live orders.
      return c.json({ matches: orders.filter(({ filled }) => filled > 0).map(record) });
    });
    routes.get(PATH, (c) => {
      const person = requireCaller(sandbox, c);
      if (!venueAccountOf(sandbox, person.id).isAuthorized) {
        throw new Refusal(403, 'PLATFORM_CREDS_MISSING', 'Platform authorization required.');
      }
      return c.json(listInSomeForm(person.email, liveOrdersOf(sandbox, person.id).map(record)));
    });
    // This pattern would also fit /matches, so it is registered after it.
    routes.get(`${PATH}/:id`, (c) => {
      const person = requireCaller(sandbox, c);
      const order = findOrder(sandbox, person.id, c.req.param('id'));
      return order ? c.json(record(order)) : answerWithoutOrder(sandbox, person.email);
    });
  });
}

/**
 * Judges an order without placing it: the book is walked for the shares and dollars it would get
 * now, and the answer names at most one reason against it.
 */
function previewOf(sandbox: Sandbox, { email }: Person, body: Json): Json {
  const { place, request, orderType } = readOrder(sandbox, body);
  const { shares, dollars } = walkBook(sandbox, place, request);
  // Written by priority, since the first that applies is reported: a closed market hides a size
  // that is too small. Lack of liquidity hinders a FAK order alone.
  const hindrances = {
    MARKET_CLOSED: !isTrading(sandbox, place.market),
    BELOW_MIN_ORDER_SIZE: belowMinimum(request, orderType) !== undefined,
    NO_LIQUIDITY: orderType === 'FAK' && shares === 0,
  };
  const disabledReason = Object.entries(hindrances).find(([, applies]) => applies)?.[0];
  const now = sandbox.now();
  const id = `${email}/${request.tokenId}`;
  // The habit is looked up by person and token together, so one person can meet short quotes for
  // one token and usual ones for another.
  const lifetime = hasHabit(sandbox, 'preview-runs-out-soon', id) ? 5000 : QUOTE_LIFETIME;
  // The average is dollars per share: 37.5 for 60 shares is 0.625. With no shares it is null,
  // which avoids dividing by zero.
  return {
    executable: !disabledReason,
    disabledReason,
    estimatedShares: shares,
    estimatedTotal: dollars,
    averagePrice: shares > 0 ? Number((dollars / shares).toFixed(4)) : null,
    quoteId: `quote-${digest('quote', body, now).slice(0, 20)}`,
    quotedAtMs: now,
    expiresAtMs: hasHabit(sandbox, 'preview-without-end', id) ? null : now + lifetime,
  };
}
