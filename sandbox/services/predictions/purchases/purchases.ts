/*
 * Carries purchases from prepared terms to their last state. A preparation stores a `Purchase`
 * with its offer; execution checks the signatures, reserves the cash and enters the first stage,
 * and from then on time moves it. `advance` does that on a tick, and again whenever a person's
 * purchases are listed. It moves cash between the pockets if the offer has funding, buys from the
 * book on the way into `settling`, and confirms the result afterwards. The purchases live in one
 * map per sandbox, and a person has at most one running at a time.
 */
import {
  type PredictionPurchaseResult,
  type PredictionPurchaseStatus,
  PURCHASE_STATES,
  type PurchaseState,
} from '../../../../src/core/predictions/purchases/purchaseRecords.ts';
import { backend, bodyOf, type Json, needText, notFound, Refusal, stableId } from '../../../api.ts';
import { defineState, type Sandbox } from '../../../sandbox.ts';
import { findMarket, isTrading, type TokenPlace } from '../../../world/markets/world.ts';
import { credit, debit, predictionCash } from '../../../world/money/holdings.ts';
import {
  cashOf,
  decimalText,
  microOf,
  type PocketName,
  payIntoHyperliquid,
  reserve,
  takeFromHyperliquid,
} from '../../../world/money/pockets.ts';
import { isSignedBy } from '../../../world/money/signatures.ts';
import { steering, tellMoney } from '../../../world/money/steering.ts';
import { type Person, requireCaller } from '../../../world/people/people.ts';
import { profileOf } from '../../../world/people/profiles.ts';
import { recordDeed } from '../../../world/season/missions.ts';
import { countTail } from '../../../world/social/posts.ts';
import { placeOrder, venueAccountOf } from '../../../world/venue/venueAccount.ts';
import { buyOutcome, setUpAccount } from './onHyperliquid.ts';
import { makeOffer, type Offer, type Wish, walkBook } from './purchaseOffers.ts';
import { amountOf, needFundingSource, placeOf, wishOf } from './purchaseRequests.ts';
import { BUDGET, isWelcome, needReviewedPrice } from './welcomeOffers.ts';

/** Purchases that the backend carries out from preparation to the final fill, stage by stage. */
interface Purchase {
  personId: string;
  purchaseId: string;
  preparationId: string;
  /**
   * Taken from the wish, so it differs from what the app asked for when steering swaps the
   * outcome.
   */
  place: TokenPlace;
  offer: Offer;
  /**
   * Execution is refused from this moment on; a purchase that has already started runs past it.
   */
  expiresAt: number;
  state: PurchaseState | 'prepared';
  /**
   * Grows by one with each state entered; a mere preparation is at 0.
   */
  revision: number;
  createdAt: number;
  /**
   * When the current state was due, not when that was noticed. `advance` counts the next stage
   * from here.
   */
  updatedAt: number;
  /** The post that inspired it, as the app names it. */
  socialAttribution: unknown;
  /**
   * Set on the way into `settling` and pending until that stage is over. Absent if the purchase
   * ends earlier.
   */
  result?: PredictionPurchaseResult;
}

/**
 * Keyed by purchase id across all persons, so whoever reads by id must compare the owner.
 */
const purchases = defineState(() => new Map<string, Purchase>());

const FILLS: readonly string[] = ['filled', 'partially_filled', 'unfilled'];
const ENDED: readonly string[] = [...FILLS, 'needs_requote', 'refunded', 'failed'];
/**
 * A state outside the ended ones, `manual_review` for one, counts as active and keeps the person
 * from buying again.
 */
const isActive = ({ state }: Purchase) => state !== 'prepared' && !ENDED.includes(state);

/** The stages that a purchase still has before it, with or without cash to move first. */
function stagesOf(purchase: Purchase): PurchaseState[] {
  const funding: PurchaseState[] = purchase.offer.terms.funding ? ['source_submitting', 'funding'] : [];
  return ['accepted', ...funding, 'target_submitting', 'settling'];
}

/**
 * Changes of state after the preparation go through here, so that revision, time and message keep
 * step. `at` is the moment when the change was due, which may lie before now.
 */
function enter(sandbox: Sandbox, purchase: Purchase, state: PurchaseState, at: number): void {
  purchase.state = state;
  purchase.revision += 1;
  purchase.updatedAt = at;
  const { personId, purchaseId: id, revision } = purchase;
  tellMoney(sandbox, { personId, kind: 'purchase', id, revision });
}

/** Moves a running purchase on, as far as the time since its last stage allows. */
function advance(sandbox: Sandbox, purchase: Purchase): void {
  const { stageMs, stuckIn, endsIn } = steering(sandbox);
  const stages: string[] = stagesOf(purchase);
  // A late call catches up: with stages of 1000 ms, a purchase accepted at 0 and looked at by 3500
  // can pass three stages, dated 1000, 2000 and 3000. An ended state, one outside the stages, or
  // the one named by `stuckIn` stops the loop.
  while (
    isActive(purchase) &&
    stages.includes(purchase.state) &&
    purchase.state !== stuckIn &&
    sandbox.now() >= purchase.updatedAt + stageMs
  ) {
    const at = purchase.updatedAt + stageMs;
    // Undefined after `settling`, the last stage, which is how the final step below is told apart.
    const next = stages[stages.indexOf(purchase.state) + 1];
    // Has to be asked before the state changes, since `canPay` picks the pocket by it: the source
    // on leaving `funding`, the target before buying.
    if ((purchase.state === 'funding' || next === 'settling') && !canPay(sandbox, purchase)) {
      release(sandbox, purchase);
      enter(sandbox, purchase, 'failed', at);
      continue;
    }
    // The cash leaves and arrives as the `funding` stage ends, not as it begins.
    if (purchase.state === 'funding') moveBetweenPockets(sandbox, purchase);
    if (next === 'settling') {
      // An `endsIn` that is no purchase state gives undefined, and then the book alone decides.
      const asked = PURCHASE_STATES.find((state) => state === endsIn);
      // An ending without a fill places no order, so the reservation has to be given back here.
      if (asked && !FILLS.includes(asked)) {
        release(sandbox, purchase);
        enter(sandbox, purchase, asked, at);
        continue;
      }
      // `fill` gives the reservation back itself; releasing here too would take it off twice.
      purchase.result = fill(sandbox, purchase, asked);
      // Without shares there is neither a tail to count nor a deed to record.
      if (purchase.result.state !== 'unfilled') {
        countTail(sandbox, { id: purchase.personId }, purchase.socialAttribution);
        const isHip4 = purchase.offer.terms.target.kind === 'hip4_ioc';
        const paid = Number(purchase.result.filledNotionalUsd);
        recordDeed(sandbox, purchase.personId, isHip4 ? 'hip4_trade' : 'prediction_trade', paid);
      }
    }
    const entered = PURCHASE_STATES.find((state) => state === next);
    if (entered) enter(sandbox, purchase, entered, at);
    else if (purchase.result) {
      // Copied rather than changed in place, as the result may be the shared `UNFILLED`, which
      // must stay pending for the next purchase.
      purchase.result = { ...purchase.result, settlement: 'confirmed' };
      enter(sandbox, purchase, purchase.result.state, at);
    }
  }
}

/**
 * The target is the pocket of the platform that is bought on; the source is the other, which tops
 * it up.
 */
const pocketsOf = ({ offer }: Purchase): [source: PocketName, target: PocketName] =>
  offer.terms.platform === 'polymarket'
    ? ['hyperliquid_owner_usdc', 'polymarket_managed_pusd']
    : ['polymarket_managed_pusd', 'hyperliquid_owner_usdc'];

/**
 * What the purchase takes from each pocket, as long as it runs: `own` from the one that pays, and `debit` from the other, of
 * which `moved` surely arrives.
 */
function claims({ offer }: Purchase) {
  const { terms } = offer;
  // For 10 dollars with 0.20 in reserve and a sure credit of 4, `own` is 6.20. Without funding it
  // is the whole 10.20, and the other two are zero. A sponsored purchase claims nothing of its own
  // from the target.
  const needed = (microOf(terms.requestedNotionalUsd) ?? 0n) + (microOf(terms.venueFeeReserveUsd) ?? 0n);
  const moved = microOf(terms.funding?.minimumCreditUsd) ?? 0n;
  const debit = microOf(terms.funding?.debitUsd) ?? 0n;
  const isFree = terms.sponsorship !== undefined;
  return { own: isFree ? 0n : needed - moved, moved, debit };
}

/**
 * Reserves with 1n and gives back with -1n. Both times the amounts come from the stored offer,
 * whose terms must therefore not change while the purchase runs, or the two would not cancel out.
 */
function hold(sandbox: Sandbox, purchase: Purchase, direction: 1n | -1n): void {
  const [source, target] = pocketsOf(purchase);
  const { own, debit } = claims(purchase);
  reserve(sandbox, purchase.personId, target, own * direction);
  reserve(sandbox, purchase.personId, source, debit * direction);
}

const release = (sandbox: Sandbox, purchase: Purchase) => hold(sandbox, purchase, -1n);

/** Cash can be spent elsewhere while a purchase runs. */
function canPay(sandbox: Sandbox, purchase: Purchase): boolean {
  const { polymarket, hyperliquid } = cashOf(sandbox, purchase.personId);
  const isPolymarket = purchase.offer.terms.platform === 'polymarket';
  const [target, source] = isPolymarket ? [polymarket, hyperliquid] : [hyperliquid, polymarket];
  const { own, moved, debit } = claims(purchase);
  // By the time of buying, the moved part must have arrived, so the target has to cover both.
  return purchase.state === 'funding' ? source.usable >= debit : target.usable >= own + moved;
}

function moveBetweenPockets(sandbox: Sandbox, purchase: Purchase): void {
  const { personId, offer } = purchase;
  const { debit: taken } = claims(purchase);
  // The impact is lost on the way: of a debit of 4.10 with an impact of 0.04, 4.06 arrives.
  const arriving = taken - (microOf(offer.terms.funding?.impactUsd) ?? 0n);
  if (offer.terms.platform === 'polymarket') {
    takeFromHyperliquid(sandbox, personId, taken);
    credit(sandbox, personId, predictionCash(), arriving);
  } else {
    debit(sandbox, personId, predictionCash(), taken);
    payIntoHyperliquid(sandbox, personId, arriving);
  }
}

const UNFILLED: PredictionPurchaseResult = {
  state: 'unfilled',
  filledShares: '0',
  filledNotionalUsd: '0',
  averagePrice: null,
  orderId: null,
  settlement: 'pending',
};

/** Buys from the book what the money reaches for; what is not to be had is not bought. */
function fill(sandbox: Sandbox, purchase: Purchase, asked?: string): PredictionPurchaseResult {
  // Has to come first: the order below is paid from the cash that was reserved for this purchase
  // until now.
  release(sandbox, purchase);
  const { personId, place, offer } = purchase;
  const { terms, limitPrice, shares: expected } = offer;
  const tokenId = place.market.tokenIds[place.outcome];
  const spend = microOf(terms.requestedNotionalUsd) ?? 0n;
  // A market that has closed in the meantime sells nothing, which ends as unfilled.
  const isOpen = isTrading(sandbox, place.market) && asked !== 'unfilled';
  // The book is walked again within the offer's limit, as it may hold fewer shares than at the
  // preparation.
  const { bought } = isOpen ? walkBook(sandbox, place, spend, limitPrice) : { bought: 0 };
  // Hyperliquid counts hundredths of a share, Polymarket millionths.
  const parts = terms.target.kind === 'hip4_ioc' ? 100 : 1e6;
  // No more than the offer promised. With 20 expected, 15.437 to be had and a partial fill asked
  // for, 7.7185 is wanted, which hundredths of a share round down to 7.71.
  const wanted = Math.min(expected, bought) * (asked === 'partially_filled' ? 0.5 : 1);
  const shares = Math.floor(wanted * parts) / parts;
  if (shares <= 0) return UNFILLED;
  if (terms.target.kind === 'hip4_ioc') {
    const { cloid } = terms.target;
    const done = buyOutcome(sandbox, personId, { place, shares, limitPrice, spend, cloid });
    // Here falling short by any amount makes the fill partial, without the tolerance used further
    // down.
    return done ? result(done.shares, done.cost, done.shares < expected, done.orderId) : UNFILLED;
  }
  // The sponsor pays for the first prediction; everybody else pays the venue's fee, too.
  if (terms.sponsorship) credit(sandbox, personId, predictionCash(), spend);
  // The account keeps older fills; their number marks where those of this order begin.
  const before = venueAccountOf(sandbox, personId).fills.length;
  const order = placeOrder(sandbox, personId, { tokenId, side: 'BUY', price: limitPrice, shares }, false);
  // The venue's channel names the order by its hash, which is how the app knows it for a purchase's.
  order.id = terms.target.orderHash;
  const fills = venueAccountOf(sandbox, personId).fills.slice(before);
  // In millionths of a dollar, rounded fill by fill: 10 shares at 0.42 cost 4200000.
  const cost = fills.reduce((sum, one) => sum + BigInt(Math.round(one.shares * one.price * 1e6)), 0n);
  // A dearer book gives fewer shares for all the money, a cheaper one all the shares for less.
  const isPartial = order.filled < expected * WHOLE && Number(cost) < Number(spend) * WHOLE;
  // The order keeps at least the expected size, so that what was filled stays visibly below it.
  if (isPartial) order.shares = Math.max(expected, order.shares);
  // Of what was not bought, the venue takes no fee.
  const fee = ((microOf(terms.estimatedVenueFeeUsd) ?? 0n) * cost) / spend;
  // A fee of 0.10 on 10 dollars has become 0.04 if only 4 were spent. A sponsored purchase instead
  // gives back what it did not spend of the credit above.
  const rest = terms.sponsorship ? spend - cost : fee;
  if (rest > 0n) debit(sandbox, personId, predictionCash(), rest);
  return result(order.filled, cost, isPartial, order.id);
}

/** Rounding leaves a little of every purchase. */
const WHOLE = 0.995;

/**
 * Expects `filled` to be above zero, since the average divides by it: a cost of 4200000 for 10
 * shares averages 0.42. Going through a number drops trailing zeros, so 10.000000 is told as 10.
 */
function result(filled: number, cost: bigint, isPartial: boolean, orderId: string): PredictionPurchaseResult {
  return {
    state: isPartial ? 'partially_filled' : 'filled',
    filledShares: String(Number(filled.toFixed(6))),
    filledNotionalUsd: decimalText(cost),
    averagePrice: String(Number((Number(cost) / 1e6 / filled).toFixed(4))),
    orderId,
    settlement: 'pending',
  };
}

/**
 * States that need something from the person. Those without an entry mean waiting while active,
 * and nothing after that.
 */
const NEXT_ACTIONS: Partial<Record<string, PredictionPurchaseStatus['nextAction']>> = {
  needs_requote: 'REVIEW_AGAIN',
  manual_review: 'CONTACT_SUPPORT',
};

const iso = (at: number) => new Date(at).toISOString();

/**
 * The routes call this once a purchase has left `prepared`, so the mapping to `accepted` only
 * satisfies the type of the answer.
 */
function statusOf(purchase: Purchase): PredictionPurchaseStatus {
  const { purchaseId, preparationId, state, revision, offer, result } = purchase;
  return {
    version: 'prediction-purchase-v1',
    purchaseId,
    preparationId,
    state: state === 'prepared' ? 'accepted' : state,
    active: isActive(purchase),
    revision,
    createdAt: iso(purchase.createdAt),
    updatedAt: iso(purchase.updatedAt),
    executionExpiresAt: iso(purchase.expiresAt),
    nextAction: NEXT_ACTIONS[state] ?? (isActive(purchase) ? 'WAIT' : 'NONE'),
    terms: offer.terms,
    ...(result && { result }),
  };
}

/** Everything that the person has prepared or bought, as it stands now. */
export function purchasesOf(sandbox: Sandbox, personId: string): Purchase[] {
  // Purchases that are merely prepared are included; callers leave them out where they do not
  // count.
  const mine = [...purchases(sandbox).values()].filter((purchase) => purchase.personId === personId);
  // Brought up to date first, so that a reader sees the state that is due now and not the one of
  // the last tick.
  for (const purchase of mine) advance(sandbox, purchase);
  return mine;
}

/** How far their purchases have come that were on the house. */
export const sponsoredStates = (sandbox: Sandbox, personId: string): string[] =>
  purchasesOf(sandbox, personId)
    .filter(({ offer, state }) => offer.terms.sponsorship && state !== 'prepared')
    .map(({ state }) => state);

export function purchaseService(sandbox: Sandbox): void {
  const of = (personId: string) => purchasesOf(sandbox, personId);
  // Keeps purchases moving when nobody asks about them.
  sandbox.onTick(250, () => {
    for (const purchase of purchases(sandbox).values()) advance(sandbox, purchase);
  });

  function needNoneRunning(personId: string): void {
    // Purchases that are only prepared do not count, so several may stand ready side by side.
    if (of(personId).some(isActive)) {
      throw new Refusal(409, 'PURCHASE_ACTIVE', 'Another purchase is still running.');
    }
  }

  // Shared by ordinary and sponsored purchases. The purchase is stored only after the checks have
  // passed, so a refused attempt leaves an earlier preparation under the same id as it was.
  function prepare(person: Person, body: Json, asked: Pick<Wish, 'place' | 'amount' | 'sponsored'>) {
    const personId = person.id;
    const purchaseId = needText(body, 'purchaseId');
    const before = purchases(sandbox).get(purchaseId);
    // Until it is executed, its owner may prepare anew under the same id, which replaces the
    // earlier terms.
    if (before && (before.personId !== personId || before.state !== 'prepared')) {
      throw new Refusal(409, 'PURCHASE_ID_REUSED', 'This purchase id was used before.');
    }
    needNoneRunning(personId);
    const now = sandbox.now();
    const expiresAt = now + steering(sandbox).preparationMs;
    // Made from the time as well, so preparing again later gives a new id, and executing with the
    // older one is refused.
    const preparationId = stableId('preparation', purchaseId, now);
    const wish = wishOf(sandbox, person, body, { ...asked, purchaseId, preparationId, expiresAt });
    // From the wish and not from `asked`, so that place and offer agree even when steering has
    // changed the outcome.
    const { place } = wish;
    const offer = makeOffer(sandbox, personId, wish);
    needFundingSource(sandbox, personId, offer);
    purchases(sandbox).set(purchaseId, {
      personId,
      purchaseId,
      preparationId,
      place,
      offer,
      expiresAt,
      state: 'prepared',
      revision: 0,
      createdAt: now,
      updatedAt: now,
      socialAttribution: body.socialAttribution,
    });
    // Of the authorizations only the records go out; signer and signed content stay in the stored
    // offer, to check the signatures against.
    return {
      version: 'prediction-purchase-preparation-v1',
      purchaseId,
      preparationId,
      expiresAt: iso(expiresAt),
      executionExpiresAt: iso(expiresAt),
      terms: offer.terms,
      authorizations: offer.authorizations.map(({ record }) => record),
    };
  }

  backend(sandbox, (routes) => {
    routes.post('/v1/predictions/purchases/prepare', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const asked = { amount: amountOf(body), place: placeOf(sandbox, body), sponsored: false };
      return c.json(prepare(person, body, asked));
    });

    routes.post('/v1/predictions/purchases/prepare-welcome', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      // Reading the states also moves those purchases on, so one that is due to end without shares
      // makes room for another try.
      const isOffered = isWelcome(sandbox, person.id, sponsoredStates(sandbox, person.id));
      if (!isOffered || c.req.header('x-nuvra-welcome-budget') !== BUDGET.budgetUsd) {
        throw new Refusal(409, 'WELCOME_UNAVAILABLE', 'The first prediction is no longer on offer.');
      }
      const market = findMarket(sandbox, needText(body, 'marketId'));
      if (!market || !isTrading(sandbox, market)) throw notFound('This market');
      const place: TokenPlace = { market, outcome: body.outcomeIndex === 0 ? 0 : 1 };
      // The amount is fixed; one sent in the body is not read.
      const amount = microOf(BUDGET.notionalUsd) ?? 0n;
      // The last check of this route itself, because a steered refusal is used up once it has been
      // given.
      needReviewedPrice(sandbox);
      return c.json(prepare(person, body, { place, amount, sponsored: true }));
    });

    routes.post('/v1/predictions/purchases/execute', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const purchase = purchases(sandbox).get(needText(body, 'purchaseId'));
      if (!purchase || purchase.personId !== person.id || purchase.preparationId !== body.preparationId) {
        throw new Refusal(404, 'INVALID_PURCHASE_ID', 'There is no such purchase.');
      }
      // The only wait after the purchase was found. The state is read after it, and nothing waits
      // from there to `enter`, so two requests at once cannot both start the purchase.
      await checkAuthorizations(purchase, body.authorizations);
      // Sent twice at once, or again after a lost answer: the same purchase, not another one.
      if (purchase.state !== 'prepared') return c.json(statusOf(purchase));
      // Comes after the answer to a repeated request, which therefore still gets its status once
      // the terms have expired.
      if (sandbox.now() >= purchase.expiresAt) {
        throw new Refusal(409, 'PURCHASE_PREPARATION_EXPIRED', 'These terms have expired. Review again.');
      }
      needNoneRunning(person.id);
      const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
      const { own, debit: taken } = claims(purchase);
      const isPolymarket = purchase.offer.terms.platform === 'polymarket';
      if (isPolymarket && profileOf(sandbox, person).tradingRestriction) {
        throw new Refusal(409, 'PURCHASE_ACCOUNT_CHANGED', 'Polymarket trading has been turned off since.');
      }
      const [target, source] = isPolymarket ? [polymarket, hyperliquid] : [hyperliquid, polymarket];
      // Compared with the same amounts that `hold` reserves below, each in its own pocket.
      if (target.free < own || source.free < taken) {
        throw new Refusal(409, 'PURCHASE_CASH_CHANGED', 'Your cash has changed. Review again.');
      }
      setUpAccount(purchase.offer);
      hold(sandbox, purchase, 1n);
      // Starts the clock: from here on, time moves the purchase through its stages.
      enter(sandbox, purchase, 'accepted', sandbox.now());
      return c.json(statusOf(purchase));
    });

    routes.get('/v1/predictions/purchases/active', (c) => {
      // The first is enough, as a second cannot be started while one runs.
      const active = of(requireCaller(sandbox, c).id).find(isActive);
      return c.json({ purchase: active ? statusOf(active) : null });
    });

    routes.get('/v1/predictions/purchases/:id', (c) => {
      // Somebody else's purchase, or one that is only prepared, is answered like one that does not
      // exist.
      const found = of(requireCaller(sandbox, c).id).find(
        ({ purchaseId, state }) => purchaseId === c.req.param('id') && state !== 'prepared',
      );
      if (!found) throw notFound('This purchase');
      return c.json(statusOf(found));
    });
  });
}

/** Every authorization must be signed, in order, by the one who may sign it. */
async function checkAuthorizations({ offer }: Purchase, given: unknown): Promise<void> {
  const refuse = () =>
    new Refusal(422, 'PURCHASE_AUTHORIZATION_INVALID', 'A signature does not match the purchase.');
  // The number has to match exactly; an offer without authorizations takes an empty list.
  if (!Array.isArray(given) || given.length !== offer.authorizations.length) throw refuse();
  for (const [index, { record, signer, signed }] of offer.authorizations.entries()) {
    const { authorizationId, signature } = (given[index] ?? {}) as Json;
    // Ids are compared position by position, so the right signatures in another order are refused.
    if (authorizationId !== record.authorizationId) throw refuse();
    if (!(await isSignedBy(signer, signed, signature))) throw refuse();
  }
}
