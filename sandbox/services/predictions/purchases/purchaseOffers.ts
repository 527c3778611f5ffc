/*
 * Turns a wish to buy into an offer: its terms and the list of things to sign. `makeOffer` chooses
 * the venue by the event's platform. Each path walks the book for a limit price, sizes the order,
 * compares the amount with the free cash of that venue's pocket and, if some is missing, adds a
 * transfer from the other pocket ahead of the order. Ids, addresses and order marks are digests of
 * the preparation's id, and habits of the sandbox vary fees, counts and the way cash moves.
 * Nothing is signed or applied here; set-up steps only carry a callback for later.
 */
import { encodeFunctionData, erc20Abi, type Hex } from 'viem';
import type { PredictionPurchaseTerms } from '../../../../src/core/predictions/purchases/purchaseRecords.ts';
import { digest, type Json, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import { DEPOSITORY, depositCall } from '../../../world/chains/evm/relayDepository.ts';
import { figureInSomeForm, isSaidOtherwise } from '../../../world/forms.ts';
import { type Account, accountAt, BUILDER, isValidAgent } from '../../../world/hyperliquid/accounts.ts';
import { fromMicro, min, ONE, toMicro, units, valueAt } from '../../../world/hyperliquid/amounts.ts';
import { freeIn } from '../../../world/hyperliquid/balances.ts';
import { middleOf } from '../../../world/hyperliquid/books.ts';
import { outcomeSide } from '../../../world/hyperliquid/markets.ts';
import { approveAgent, approveBuilderFee, setAbstraction } from '../../../world/hyperliquid/ownerActions.ts';
import { assetSend, sourceOf } from '../../../world/hyperliquid/sends.ts';
import { actionHash, agentTypedData, ownerTypedData } from '../../../world/hyperliquid/signing.ts';
import { bookOf } from '../../../world/markets/quotes.ts';
import type { TokenPlace } from '../../../world/markets/world.ts';
import { type Habit, hasHabit } from '../../../world/money/habits.ts';
import { cashOf, decimalText, MICRO, microOf } from '../../../world/money/pockets.ts';
import { depositWalletBatch, type TypedData } from '../../../world/money/signatures.ts';
import { payCash } from '../../../world/venue/collateral.ts';
import type { VenueCall } from '../../../world/venue/safeTransactions.ts';
import { exchangeOf, orderToSign } from '../../../world/venue/venueSigning.ts';

/** What a purchase will cost and bring, and everything that has to be signed for it. */

export interface Wish {
  purchaseId: string;
  /**
   * The order's salt or cloid, the bridge's address and the authorization ids are digests of this,
   * so they all belong to one preparation.
   */
  preparationId: string;
  /** As the request named the market. */
  marketId: string;
  place: TokenPlace;
  /** Millionths of a dollar. */
  amount: bigint;
  /**
   * Takes the place of `usualLimit` when it is given.
   */
  highestPrice?: number;
  /**
   * Without it, the last valid agent of the account signs the Hyperliquid order.
   */
  agentAddress?: string;
  /**
   * Whether an agent that isn't approved yet may be set up along the way. If not, the offer is
   * refused with 409.
   */
  allowSetup: boolean;
  /**
   * Fixes the fees and leaves out the transfer, but only in an offer for Polymarket.
   */
  sponsored: boolean;
  /**
   * In milliseconds; the wallet's batch gets it in seconds.
   */
  expiresAt: number;
  /** The addresses that it is prepared for. */
  wallets: { evm: string; venue: string };
}

/** One authorization as it is sent, and how its signature is checked. */
export interface Authorization {
  record: Json & { authorizationId: string; kind: string };
  /**
   * The owner's address, except for the Hyperliquid order, which the agent signs.
   */
  signer: string;
  signed: TypedData;
  /** What it does to the account as soon as the purchase is accepted. */
  apply?(): void;
}

/**
 * The authorizations stand in the order of their use: set-up steps if there are any, then the
 * transfer if cash is missing, then the order itself.
 */
export interface Offer {
  terms: PredictionPurchaseTerms;
  authorizations: Authorization[];
  limitPrice: number;
  /** What it buys if the book stays as it is, however the terms count them. */
  shares: number;
}

const PUSD = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';

/** The most that a purchase pays for a share, unless it says so itself. */
export const usualLimit = (ask = 0.5): number => Math.min(Number((ask * 1.04 + 0.01).toFixed(2)), 0.99);

/**
 * Added to the dearest price that `walkBook` reached, for servers that stay below the limit.
 */
const OWN_MARGIN = 0.02;

/** What the book gives for the money as it stands, up to a price. */
export function walkBook(
  sandbox: Sandbox,
  { market, outcome }: TokenPlace,
  amount: bigint,
  highestPrice?: number,
): { limit: number; bought: number; left: number } {
  const { asks } = bookOf(market, outcome, sandbox.now(), 40);
  // An ask of 0.50 gives a limit of 0.53. An ask of 0.96 would give 1.01 and is held at 0.99. An
  // empty book counts as an ask of 0.5.
  const limit = highestPrice ?? usualLimit(asks[0]?.price);
  let left = Number(amount) / 1e6;
  let bought = 0;
  let worst = limit;
  // This relies on asks that come cheapest first, as it stops at the first one above the limit.
  // With 10 dollars and a limit of 0.9, 10 shares at 0.5 cost 5 dollars, and the other 5 buy 6.25
  // of the shares at 0.8: 16.25 bought, nothing left.
  for (const { price, size } of asks) {
    if (left <= 0 || price > limit) break;
    const taken = Math.min(size, left / price);
    bought += taken;
    left -= taken * price;
    worst = price;
  }
  // Some servers go up to the limit that they are given, others leave a margin of their own below it.
  const isWithOwnMargin = left <= 0 && hasHabit(sandbox, 'keeps-below-the-highest-price', market.conditionId);
  // Applies only when the book takes all the money. With 0.8 as the worst price and 0.9 as the
  // limit, it gives 0.82; the limit itself is never passed.
  return {
    limit: isWithOwnMargin ? Math.min(Number((worst + OWN_MARGIN).toFixed(4)), limit) : limit,
    bought,
    left: Math.max(left, 0),
  };
}

/**
 * Rounds and drops trailing zeros, so 0.53 stays "0.53" and doesn't become "0.5300".
 */
const text = (value: number, digits = 4): string => String(Number(value.toFixed(digits)));

/**
 * Every platform other than 'hyperliquid' takes the Polymarket path.
 */
export function makeOffer(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  return wish.place.market.event.platform === 'hyperliquid'
    ? offerHip4(sandbox, personId, wish)
    : offerPolymarket(sandbox, personId, wish);
}

const authorizationId = (wish: Wish, kind: string): string =>
  `auth-${digest(wish.preparationId, kind).slice(0, 24)}`;

function offerPolymarket(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  const { market, outcome } = wish.place;
  const { evm: owner, venue } = wish.wallets;
  const { limit, bought, left } = walkBook(sandbox, wish.place, wish.amount, wish.highestPrice);
  // What the book cannot give now is expected at the limit.
  const shares = bought + left / limit;
  const collateral = wish.amount;
  // Multiplies before dividing, because bigint division drops the remainder. 10 dollars at 0.53
  // give 18867924 millionths of a share.
  const atLimit = (collateral * MICRO) / (microOf(text(limit)) ?? MICRO);
  const isCountedOtherwise = isSaidOtherwise(market.conditionId, 'expected shares');
  // At the worst price that it may get, or only what is for sale now.
  const isOnlyOnOffer = hasHabit(sandbox, 'expects-only-what-is-on-offer', market.conditionId);
  const otherCount = isOnlyOnOffer ? text(bought) : decimalText(atLimit);
  // The fee depends on the average price: what was spent, divided by what was bought. When the
  // book gives nothing, the limit stands in, which also avoids dividing by zero.
  const [fee, reserveFee] = feesOf(
    sandbox,
    wish,
    bought > 0 ? (Number(collateral) / 1e6 - left) / bought : limit,
  );
  // Maker and signer are the venue wallet, although the owner's address signs the typed data.
  // Twelve hex digits keep the salt below 2^53, so it also fits a plain number exactly.
  const order = {
    salt: BigInt(`0x${digest(wish.preparationId).slice(0, 12)}`).toString(),
    maker: venue,
    signer: venue,
    tokenId: market.tokenIds[outcome],
    makerAmount: collateral.toString(),
    takerAmount: atLimit.toString(),
    side: 0,
    signatureType: 3,
    timestamp: String(sandbox.now()),
    metadata: `0x${'0'.repeat(64)}`,
    builder: `0x${'0'.repeat(64)}`,
  };
  const { typedData, hash: orderHash } = orderToSign(order, exchangeOf(market));
  const authorizations: Authorization[] = [];
  const cash = cashOf(sandbox, personId);
  const needed = collateral + reserveFee;
  // The reserve has to be covered too, not only the amount: 10 dollars with 0.12 kept back and 4
  // free lack 6.12. A sponsored purchase lacks nothing, whatever the pocket holds.
  const missing = wish.sponsored || cash.polymarket.free >= needed ? 0n : needed - cash.polymarket.free;
  const moved = missing > 0n ? moveOf(sandbox, wish, missing) : undefined;
  if (moved) authorizations.push(sendFromHyperliquid(sandbox, wish, owner, moved.debit));
  // `pricePerShareWei` goes through a whole number of ten-thousandths, since BigInt refuses
  // fractions: 0.53 becomes 5300 and then 530000000000000000.
  authorizations.push({
    signer: owner,
    signed: typedData,
    record: {
      authorizationId: authorizationId(wish, 'target'),
      kind: 'polymarket_target_order',
      preparationId: wish.preparationId,
      display: { title: market.question, outcome: market.outcomes[outcome] },
      typedData,
      orderData: { ...order, negRisk: market.negRisk },
      orderType: 'FAK',
      orderHash,
      pricePerShareWei: (BigInt(Math.round(limit * 10_000)) * 10n ** 14n).toString(),
    },
  });
  // `shares` keeps the count made here, even when `expectedShares` in the terms states another.
  return {
    limitPrice: limit,
    shares: Number(text(shares)),
    authorizations,
    terms: {
      platform: 'polymarket',
      marketId: wish.marketId,
      outcome: outcome === 0 ? 'YES' : 'NO',
      outcomeTokenId: market.tokenIds[outcome],
      outcomeLabel: market.outcomes[outcome],
      requestedNotionalUsd: decimalText(collateral),
      expectedShares: isCountedOtherwise ? otherCount : text(shares),
      maximumPrice: figureInSomeForm(market.conditionId, 'highest price', text(limit)),
      venueFeeReserveUsd: decimalText(reserveFee),
      estimatedVenueFeeUsd: decimalText(fee),
      feeBasis: 'published_curve',
      target: {
        kind: 'polymarket_fak',
        orderHash,
        collateralUsd: decimalText(collateral),
        sharesAtLimit: decimalText(atLimit),
      },
      funding: moved ? fundingOf('hyperliquid_owner_usdc', 'polymarket_managed_pusd', moved) : null,
      ...(wish.sponsored && {
        sponsorship: {
          kind: 'first_prediction',
          userPaymentUsd: '0',
          grantOperationId: `grant-${digest('grant', wish.purchaseId).slice(0, 16)}`,
          budgetUsd: '1.10',
        },
      }),
    },
  };
}

/** What the venue will take beside the amount, when shares cost so much on average, and what is kept back for it. */
function feesOf(sandbox: Sandbox, wish: Wish, price: number): [fee: bigint, reserve: bigint] {
  // Two and five cents, whatever the amount.
  if (wish.sponsored) return [20_000n, 50_000n];
  const { amount, place } = wish;
  if (!hasHabit(sandbox, 'takes-a-fee-by-price', place.market.conditionId)) {
    // That is 0.8 percent expected and 1.2 percent kept back: 0.08 and 0.12 dollars on 10.
    return [(amount * 8n) / 1000n, (amount * 12n) / 1000n];
  }
  // The fee shrinks as the price nears 1. 10 dollars at 0.5 cost about 0.36, at 0.9 about 0.07.
  // Rounding up keeps the reserve from falling below the fee.
  const fee = BigInt(Math.ceil(Number(amount) * HIGHEST_RATE * (1 - price)));
  return [fee, toWholeCents(fee)];
}

/** Of the markets on coins. Others take less. */
const HIGHEST_RATE = 0.072;

type Funding = NonNullable<PredictionPurchaseTerms['funding']>;

interface Move {
  /**
   * What leaves the paying pocket: the missing cash, the bridge's cost and, with some servers, a
   * reserve.
   */
  debit: bigint;
  /** The least that arrives. */
  credit: bigint;
  /** What the bridge takes. */
  cost: bigint;
}

/** What the pocket that pays lacks, and what the bridge may cost. What the bridge doesn't take arrives with the rest. */
function moveOf(sandbox: Sandbox, wish: Wish, missing: bigint): Move {
  // These habits go by wallet and amount, not by market, unlike those of fees and prices.
  const has = (habit: Habit) => hasHabit(sandbox, habit, `${wish.wallets.evm} ${wish.amount}`);
  // For 6.12 missing dollars, the share adds 0.01836 to the flat 0.03, which makes 0.04836.
  const cost = BRIDGE_FEE + (has('moves-cash-for-a-share') ? (missing * 3n) / 1000n : 0n);
  // The same example with the reserve debits 6.46836 dollars, or 6.47 in whole cents.
  const debit = missing + cost + (has('keeps-a-transfer-reserve') ? TRANSFER_RESERVE : 0n);
  // Refuses when the cost is more than a fiftieth of the debit. At the flat 0.03 alone, that means
  // debits under 1.50 dollars.
  if (has('refuses-dear-moves') && cost * 50n > debit) {
    throw new Refusal(422, 'PREDICTION_FUNDING_IMPACT_TOO_HIGH', 'Moving the cash costs too much of it.');
  }
  // The credit stays at what is missing, so a reserve or rounding raises only the debit.
  return { credit: missing, debit: has('moves-whole-cents') ? toWholeCents(debit) : debit, cost };
}

const TRANSFER_RESERVE = 300_000n;
/**
 * Rounds up to the next cent and leaves whole cents alone: 6468360 becomes 6470000, and 360000
 * stays.
 */
const toWholeCents = (micro: bigint) => ((micro + 9999n) / 10_000n) * 10_000n;

/** The bridge between the pockets keeps a few cents. */
function fundingOf(
  sourcePocket: Funding['sourcePocket'],
  targetPocket: Funding['targetPocket'],
  { debit, credit, cost }: Move,
): Funding {
  // The bridge's cost is stated twice, as fee and as impact. Debit minus credit can be more than
  // it, by the reserve and the rounding.
  return {
    sourcePocket,
    targetPocket,
    debitUsd: decimalText(debit),
    minimumCreditUsd: decimalText(credit),
    explicitFeesUsd: decimalText(cost),
    impactUsd: decimalText(cost),
  };
}

const BRIDGE_FEE = 30_000n;

function sendFromHyperliquid(sandbox: Sandbox, wish: Wish, owner: string, debit: bigint): Authorization {
  const amount = fromMicro(debit);
  // The first 40 hex digits of the digest make a 20-byte address. `callsToBridge` derives its
  // address in the same way, so both directions use one address per preparation.
  const signed = assetSend(sourceOf(sandbox, accountAt(sandbox, owner), amount), {
    destination: `0x${digest('bridge', wish.preparationId).slice(0, 40)}`,
    amount,
    nonce: sandbox.now(),
  });
  return {
    signer: owner,
    signed,
    record: {
      authorizationId: authorizationId(wish, 'source'),
      kind: 'hip4_send_asset',
      preparationId: wish.preparationId,
      display: { title: 'Move cash to Polymarket', amountUsd: decimalText(debit) },
      ownerAddress: owner.toLowerCase(),
      action: { type: 'sendAsset', typedData: signed },
    },
  };
}

function offerHip4(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  const { market, outcome } = wish.place;
  const { evm, venue } = wish.wallets;
  const owner = evm.toLowerCase();
  // Only the limit matters here, because the size is counted as if every share cost that much: 10
  // dollars at 0.53 make 18 whole shares. Rounding to six places before the floor keeps a quotient
  // like 2.9999999999999996 from losing a share.
  const { limit } = walkBook(sandbox, wish.place, wish.amount, wish.highestPrice);
  // Nobody can shrink a signed order, and the book may have moved up to its limit by then.
  const whole = Math.floor(Number((Number(wish.amount) / 1e6 / limit).toFixed(6)));
  // Valued at the middle of the book, not at the limit. Two shares with the middle at 0.48 are
  // worth 0.96 and are refused, even if the limit is 0.53.
  if (valueAt(middleOf(sandbox, outcomeSide(wish.place)), units(whole)) < ONE) {
    throw new Refusal(422, 'PREDICTION_NOTIONAL_TOO_SMALL', 'Its whole shares are worth less than 1 dollar.');
  }
  // Only the terms use this form; the signed order carries the plain whole number.
  const toldShares = figureInSomeForm(market.conditionId, 'whole shares', String(whole));
  const cloid = `0x${digest('cloid', wish.preparationId).slice(0, 32)}`;
  const action = {
    type: 'order',
    orders: [
      {
        a: outcomeSide(wish.place).asset,
        b: true,
        p: text(limit),
        s: String(whole),
        r: false,
        t: { limit: { tif: 'Ioc' } },
        c: cloid,
      },
    ],
    grouping: 'na',
  };
  const nonce = sandbox.now();
  // The record below repeats this action, nonce and expiry. They have to stay the same as what is
  // hashed here, or the signature no longer fits the order.
  const hash = actionHash(action, nonce, wish.expiresAt);
  const account = accountAt(sandbox, owner);
  const agents = account.agents.filter((one) => isValidAgent(sandbox, one)).map(({ address }) => address);
  const agent = (wish.agentAddress ?? agents.at(-1))?.toLowerCase();
  // Reached when the wish names no agent and the account has no valid one. `allowSetup` doesn't
  // help, since there is no address to approve.
  if (!agent) throw new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', 'Set up Hyperliquid trading first.');
  const needsSetup = !agents.includes(agent);
  if (needsSetup && !wish.allowSetup) {
    throw new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', 'This signer is not approved yet.');
  }

  const authorizations: Authorization[] = needsSetup ? setupSteps(sandbox, wish, account, agent, nonce) : [];
  const free = freeForOutcomes(sandbox, personId, wish);
  // No reserve is added, unlike on Polymarket, because the terms here state no venue fee.
  const missing = free >= wish.amount ? 0n : wish.amount - free;
  const moved = missing > 0n ? moveOf(sandbox, wish, missing) : undefined;
  if (moved) {
    const calls = callsToBridge(sandbox, wish, moved.debit);
    const signed = depositWalletBatch(venue, String(nonce), String(Math.floor(wish.expiresAt / 1000)), calls);
    authorizations.push({
      signer: owner,
      signed,
      record: {
        authorizationId: authorizationId(wish, 'source'),
        kind: 'polymarket_source_transfer',
        preparationId: wish.preparationId,
        display: { title: 'Move cash to Hyperliquid', amountUsd: decimalText(moved.debit) },
        ownerAddress: owner,
        typedData: signed,
      },
    });
  }
  authorizations.push({
    signer: agent,
    signed: agentTypedData(hash),
    record: {
      authorizationId: authorizationId(wish, 'target'),
      kind: 'hip4_target_order',
      preparationId: wish.preparationId,
      display: { title: market.question, outcome: market.outcomes[outcome] },
      action: {
        network: 'mainnet',
        purpose: 'prediction_execution',
        action,
        actionHash: hash,
        ownerAddress: owner,
        intentId: wish.preparationId,
        nonce,
        expiresAfter: wish.expiresAt,
        expectedAgentAddress: agent,
      },
    },
  });
  return {
    limitPrice: limit,
    shares: whole,
    authorizations,
    terms: {
      platform: 'hyperliquid',
      marketId: wish.marketId,
      outcome: outcome === 0 ? 'YES' : 'NO',
      requestedNotionalUsd: decimalText(wish.amount),
      expectedShares: toldShares,
      maximumPrice: figureInSomeForm(market.conditionId, 'highest price', text(limit)),
      venueFeeReserveUsd: '0',
      estimatedVenueFeeUsd: '0',
      feeBasis: 'currently_fee_free',
      target: { kind: 'hip4_ioc', cloid, shares: toldShares },
      funding: moved ? fundingOf('polymarket_managed_pusd', 'hyperliquid_owner_usdc', moved) : null,
    },
  };
}

/** Some servers count only what lies in spot, though the perps balance pays as well. */
function freeForOutcomes(sandbox: Sandbox, personId: string, { wallets, amount }: Wish): bigint {
  const { free } = cashOf(sandbox, personId).hyperliquid;
  if (!hasHabit(sandbox, 'counts-spot-only', `${wallets.evm} ${amount}`)) return free;
  // With 8 dollars in spot and 10 free, only 8 count, so a purchase of 10 moves 2 more across.
  const spot = toMicro(freeIn(sandbox, accountAt(sandbox, wallets.evm), 'spot'));
  return min(spot, free);
}

/** The bridge gives each payment an address, or has its contract take what the wallet approves. */
function callsToBridge(
  sandbox: Sandbox,
  { place, preparationId, wallets }: Wish,
  amount: bigint,
): VenueCall[] {
  const address: Hex = `0x${digest('bridge', preparationId).slice(0, 40)}`;
  const callOf = (target: Hex, data: Hex): VenueCall => ({ target, value: '0', data });
  if (!hasHabit(sandbox, 'bridge-takes-by-contract', place.market.conditionId)) {
    return payCash(sandbox, { wallet: wallets.venue, to: address, amount, id: place.market.conditionId });
  }
  // The approval has to come before the deposit and cover the same amount, as the contract can
  // take only what the wallet has allowed.
  const approve = encodeFunctionData({ abi: erc20Abi, functionName: 'approve', args: [DEPOSITORY, amount] });
  return [callOf(PUSD, approve), callOf(DEPOSITORY, depositCall(PUSD, amount, address))];
}

/** A new account approves the agent, joins its balances and allows the builder's fee. */
function setupSteps(
  sandbox: Sandbox,
  wish: Wish,
  account: Account,
  agentAddress: string,
  orderNonce: number,
): Authorization[] {
  const ownerAddress = account.address;
  const { address: builder, maxFeeRate } = BUILDER;
  const agentName = 'Nuvra';
  const steps = [
    {
      step: 'approve_agent',
      type: 'approveAgent',
      message: { agentAddress, agentName },
      // Only wrapped here. Calling it now would change the account for an offer that may never be
      // accepted.
      apply: () => approveAgent(sandbox, account, agentAddress, agentName),
    },
    {
      step: 'unified_account',
      type: 'userSetAbstraction',
      message: { user: ownerAddress, abstraction: 'unifiedAccount' },
      apply: () => setAbstraction(account, 'unifiedAccount'),
    },
    {
      step: 'approve_builder_fee',
      type: 'approveBuilderFee',
      message: { maxFeeRate, builder },
      apply: () => approveBuilderFee(account, builder, maxFeeRate),
    },
  ] as const;
  return steps.map(({ step, type, message, apply }, index) => {
    // The order keeps its own nonce and the steps take the next ones: with 1000 for the order,
    // they get 1001, 1002 and 1003, so none of these signatures share one.
    const nonce = orderNonce + index + 1;
    // The same nonce goes into the signed message and into the record's action, which must agree.
    const signed = ownerTypedData(type, { ...message, nonce });
    return {
      signer: ownerAddress,
      signed,
      apply,
      record: {
        authorizationId: authorizationId(wish, step),
        kind: 'hip4_account_setup',
        preparationId: wish.preparationId,
        display: { title: signed.primaryType.split(':')[1] },
        step,
        ownerAddress,
        nonce,
        action: { type, ...message, nonce },
        typedData: signed,
      },
    };
  });
}
