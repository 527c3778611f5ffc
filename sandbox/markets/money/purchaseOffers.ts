/*
 * Turns a wish to buy into an offer: the terms shown to the buyer and the list of authorizations
 * to be signed. The platform of the market chooses between two paths, both of which walk the order
 * book for a limit price and expected shares. If the pocket of that platform is short of money, a
 * transfer from the other pocket is put before the order. Ids and salts are derived from the
 * preparation id, while nonces and timestamps come from the sandbox's clock. Nothing is reserved
 * or spent here.
 */
import { createL1ActionHash } from '@nktkas/hyperliquid/signing';
import { encodeFunctionData, erc20Abi } from 'viem';
import type { PredictionPurchaseTerms } from '../../../src/core/predictions/purchases/purchaseRecords.ts';
import { digest, type Json, Refusal } from '../../backend/api.ts';
import { addressesOf } from '../../backend/chains/holdings.ts';
import { orderToSign, type TypedData } from '../../backend/predictions/venueSigning.ts';
import type { Sandbox } from '../../sandbox.ts';
import { bookOf } from '../world/quotes.ts';
import type { TokenPlace } from '../world/world.ts';
import { cashOf, decimalText, hyperliquidAccountOf, MICRO, microOf } from './pockets.ts';
import { agentTypedData, depositWalletBatch, userActionTypedData } from './signatures.ts';

/** What a purchase will cost and bring, and everything that has to be signed for it. */

export interface Wish {
  purchaseId: string;
  /**
   * Goes into the order's salt or client id, the authorization ids and the bridge address. A new
   * preparation therefore gets new ones.
   */
  preparationId: string;
  /** As the request named the market. */
  marketId: string;
  place: TokenPlace;
  /** Millionths of a dollar. */
  amount: bigint;
  /**
   * Replaces the limit that would be worked out from the best ask.
   */
  highestPrice?: number;
  /**
   * Who is to sign a Hyperliquid order; without it, the agent added last is used.
   */
  agentAddress?: string;
  /**
   * Without it, a signer who is not yet approved ends in a refusal instead of extra setup steps.
   */
  allowSetup: boolean;
  sponsored: boolean;
  /**
   * In milliseconds; the transfer batch gets it in whole seconds.
   */
  expiresAt: number;
}

/** One authorization as it is sent, and how its signature is checked. */
export interface Authorization {
  record: Json & { authorizationId: string; kind: string };
  /**
   * The address expected to sign `signed`: the owner, or the agent for a Hyperliquid order.
   */
  signer: string;
  signed: TypedData;
}

export interface Offer {
  terms: PredictionPurchaseTerms;
  authorizations: Authorization[];
  limitPrice: number;
}

const PUSD = '0xC011a7E12a19f7B1f670d46F03B03f3342E82DFB';

/** What the book gives for the money as it stands, up to a price. */
export function walkBook(
  sandbox: Sandbox,
  { market, outcome }: TokenPlace,
  amount: bigint,
  highestPrice?: number,
): { limit: number; bought: number; left: number } {
  const { asks } = bookOf(market, outcome, sandbox.now(), 40);
  // Leaves room above the best ask: 0.50 gives 0.50 * 1.04 + 0.01 = 0.53. An empty book counts as
  // an ask of 0.5, and the limit worked out here stops at 0.99.
  const limit = highestPrice ?? Math.min(Number(((asks[0]?.price ?? 0.5) * 1.04 + 0.01).toFixed(2)), 0.99);
  let left = Number(amount) / 1e6;
  let bought = 0;
  for (const { price, size } of asks) {
    // Stopping at the first price above the limit is right only while the asks run from cheapest
    // to dearest.
    if (left <= 0 || price > limit) break;
    // For 25 dollars, 20 shares at 0.50 take 10 dollars; the remaining 15 then buy about 28.85 of
    // 100 shares at 0.52, and nothing is left.
    const taken = Math.min(size, left / price);
    bought += taken;
    left -= taken * price;
  }
  // Floating-point rounding may bring the rest slightly below zero.
  return { limit, bought, left: Math.max(left, 0) };
}

/**
 * Rounds and drops trailing zeros, so 0.5300 becomes "0.53".
 */
const text = (value: number, digits = 4): string => String(Number(value.toFixed(digits)));

export function makeOffer(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  return wish.place.market.event.platform === 'hyperliquid'
    ? offerHip4(sandbox, personId, wish)
    : offerPolymarket(sandbox, personId, wish);
}

/**
 * The kind keeps the ids within one offer apart, so no two of its authorizations may share one.
 */
const authorizationId = (wish: Wish, kind: string): string =>
  `auth-${digest(wish.preparationId, kind).slice(0, 24)}`;

function offerPolymarket(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  const { market, outcome } = wish.place;
  const { evm: owner, venue } = addressesOf(sandbox, personId);
  const { limit, bought, left } = walkBook(sandbox, wish.place, wish.amount, wish.highestPrice);
  // What the book cannot give now is expected at the limit.
  const shares = bought + left / limit;
  const collateral = wish.amount;
  // The shares the order must bring if all of it fills at the limit, rounded down: 25 dollars at
  // 0.53 give 47.169811. This differs from `shares`, which counts cheaper levels at their own
  // price.
  const atLimit = (collateral * MICRO) / (microOf(text(limit)) ?? MICRO);
  const fee = wish.sponsored ? 20_000n : (collateral * 8n) / 1000n;
  // The reserve is above the estimated fee: for 25 dollars, 0.30 against 0.20. A sponsored
  // purchase has fixed amounts instead.
  const reserveFee = wish.sponsored ? 50_000n : (collateral * 12n) / 1000n;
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
  const { typedData, hash: orderHash } = orderToSign(order, market.negRisk);
  const authorizations: Authorization[] = [];
  const cash = cashOf(sandbox, personId);
  // The reserve has to be covered as well. A 25 dollar purchase needs 25.30, so with 20 free in
  // the Polymarket pocket 5.30 is missing. A sponsored purchase takes nothing from the buyer and
  // so needs no transfer.
  const needed = collateral + reserveFee;
  const missing = wish.sponsored || cash.polymarket.free >= needed ? 0n : needed - cash.polymarket.free;
  if (missing > 0n) authorizations.push(sendFromHyperliquid(sandbox, wish, owner, missing));
  // The record repeats the exact typed data and hash that are signed, so a changed order needs
  // both made anew. The price is rounded to four digits before it becomes a BigInt: 0.53 turns
  // into 5300 * 10^14, which is 0.53 with 18 decimals.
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
  return {
    limitPrice: limit,
    authorizations,
    terms: {
      platform: 'polymarket',
      marketId: wish.marketId,
      outcome: outcome === 0 ? 'YES' : 'NO',
      outcomeTokenId: market.tokenIds[outcome],
      outcomeLabel: market.outcomes[outcome],
      requestedNotionalUsd: decimalText(collateral),
      expectedShares: text(shares),
      maximumPrice: text(limit),
      venueFeeReserveUsd: decimalText(reserveFee),
      estimatedVenueFeeUsd: decimalText(fee),
      feeBasis: 'published_curve',
      target: {
        kind: 'polymarket_fak',
        orderHash,
        collateralUsd: decimalText(collateral),
        sharesAtLimit: decimalText(atLimit),
      },
      funding: missing > 0n ? fundingOf('hyperliquid_owner_usdc', 'polymarket_managed_pusd', missing) : null,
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

type Funding = NonNullable<PredictionPurchaseTerms['funding']>;

/** The bridge between the pockets keeps a few cents. */
function fundingOf(
  sourcePocket: Funding['sourcePocket'],
  targetPocket: Funding['targetPocket'],
  missing: bigint,
): Funding {
  // The fee is added on top, so the target still receives what it lacks: 5.30 missing means a
  // debit of 5.33.
  return {
    sourcePocket,
    targetPocket,
    debitUsd: decimalText(missing + BRIDGE_FEE),
    minimumCreditUsd: decimalText(missing),
    explicitFeesUsd: decimalText(BRIDGE_FEE),
    impactUsd: '0',
  };
}

/**
 * Three cents, in millionths of a dollar. Both directions use it, in the signed amount as well as
 * in the terms, and the two must agree.
 */
export const BRIDGE_FEE = 30_000n;

function sendFromHyperliquid(sandbox: Sandbox, wish: Wish, owner: string, missing: bigint): Authorization {
  const fields = [
    'string hyperliquidChain',
    'string destination',
    'string sourceDex',
    'string destinationDex',
    'string token',
    'string amount',
    'string fromSubAccount',
    'uint64 nonce',
  ];
  // The signed amount includes the bridge's fee, just like the debit in the terms.
  const signed = userActionTypedData('SendAsset', fields, {
    destination: `0x${digest('bridge', wish.preparationId).slice(0, 40)}`,
    sourceDex: '',
    destinationDex: 'spot',
    token: 'USDC:0x6d1e7cde53ba9467b783cb7c530ce054',
    amount: decimalText(missing + BRIDGE_FEE),
    fromSubAccount: '',
    nonce: sandbox.now(),
  });
  return {
    signer: owner,
    signed,
    record: {
      authorizationId: authorizationId(wish, 'source'),
      kind: 'hip4_send_asset',
      preparationId: wish.preparationId,
      display: { title: 'Move cash to Polymarket', amountUsd: decimalText(missing + BRIDGE_FEE) },
      ownerAddress: owner.toLowerCase(),
      action: { type: 'sendAsset', typedData: signed },
    },
  };
}

function offerHip4(sandbox: Sandbox, personId: string, wish: Wish): Offer {
  const { market, outcome } = wish.place;
  const { evm, venue } = addressesOf(sandbox, personId);
  const owner = evm.toLowerCase();
  const { limit, bought, left } = walkBook(sandbox, wish.place, wish.amount, wish.highestPrice);
  // What the book cannot give now is expected at the limit.
  const shares = bought + left / limit;
  // Only whole shares are ordered, and at least one: 47.9 becomes 47, and 0.4 becomes 1.
  const whole = Math.max(Math.floor(shares), 1);
  const cloid = `0x${digest('cloid', wish.preparationId).slice(0, 32)}`;
  // The hash is taken over the encoded action, in which the order of the keys counts; moving a key
  // changes the hash. For outcome 101 and side 1 the asset `a` is 100001011. "Ioc" cancels
  // whatever does not fill at once.
  const action = {
    type: 'order',
    orders: [
      {
        a: 100_000_000 + (market.outcomeId ?? 0) * 10 + outcome,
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
  // Nonce and expiry are part of what is hashed, so the record below has to carry the same two
  // values.
  const actionHash = createL1ActionHash({ action, nonce, expiresAfter: wish.expiresAt });
  const { agents } = hyperliquidAccountOf(sandbox, personId);
  // Approved agents are kept in lower case, so a requested address must be lowered before the
  // lookup. A Set keeps the order of insertion, which makes the last entry the latest agent.
  const agent = (wish.agentAddress ?? [...agents].at(-1))?.toLowerCase();
  if (!agent) throw new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', 'Set up Hyperliquid trading first.');
  const needsSetup = !agents.has(agent);
  if (needsSetup && !wish.allowSetup) {
    throw new Refusal(409, 'PURCHASE_SIGNER_NOT_READY', 'This signer is not approved yet.');
  }

  // Setup comes first in the list, since the order at its end is signed by the agent that these
  // steps approve.
  const authorizations: Authorization[] = needsSetup ? setupSteps(wish, owner, agent, nonce) : [];
  const cash = cashOf(sandbox, personId);
  // Compared with the bare amount, because this path reserves no venue fee.
  const missing = cash.hyperliquid.free >= wish.amount ? 0n : wish.amount - cash.hyperliquid.free;
  if (missing > 0n) {
    // Pays the bridge by a token transfer out of the deposit wallet. The owner signs the batch,
    // although the money leaves the `venue` address.
    const signed = depositWalletBatch(venue, String(nonce), String(Math.floor(wish.expiresAt / 1000)), [
      {
        target: PUSD,
        value: '0',
        data: encodeFunctionData({
          abi: erc20Abi,
          functionName: 'transfer',
          args: [`0x${digest('bridge', wish.preparationId).slice(0, 40)}`, missing + BRIDGE_FEE],
        }),
      },
    ]);
    authorizations.push({
      signer: owner,
      signed,
      record: {
        authorizationId: authorizationId(wish, 'source'),
        kind: 'polymarket_source_transfer',
        preparationId: wish.preparationId,
        display: { title: 'Move cash to Hyperliquid', amountUsd: decimalText(missing + BRIDGE_FEE) },
        ownerAddress: owner,
        typedData: signed,
      },
    });
  }
  // The agent signs only the hash of the action; the full action travels in the record.
  authorizations.push({
    signer: agent,
    signed: agentTypedData(actionHash),
    record: {
      authorizationId: authorizationId(wish, 'target'),
      kind: 'hip4_target_order',
      preparationId: wish.preparationId,
      display: { title: market.question, outcome: market.outcomes[outcome] },
      action: {
        network: 'mainnet',
        purpose: 'prediction_execution',
        action,
        actionHash,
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
    authorizations,
    terms: {
      platform: 'hyperliquid',
      marketId: wish.marketId,
      outcome: outcome === 0 ? 'YES' : 'NO',
      requestedNotionalUsd: decimalText(wish.amount),
      expectedShares: String(whole),
      maximumPrice: text(limit),
      venueFeeReserveUsd: '0',
      estimatedVenueFeeUsd: '0',
      feeBasis: 'currently_fee_free',
      target: { kind: 'hip4_ioc', cloid, shares: String(whole) },
      funding: missing > 0n ? fundingOf('polymarket_managed_pusd', 'hyperliquid_owner_usdc', missing) : null,
    },
  };
}

/** A new account approves the agent, joins its balances and allows the builder's fee. */
function setupSteps(
  wish: Wish,
  ownerAddress: string,
  agentAddress: string,
  orderNonce: number,
): Authorization[] {
  const chain = 'string hyperliquidChain';
  // The step names become part of the authorization ids, and the second entry is both the signed
  // type's name and the source of the action's type.
  const steps = [
    [
      'approve_agent',
      'ApproveAgent',
      [chain, 'address agentAddress', 'string agentName', 'uint64 nonce'],
      { agentAddress, agentName: 'Nuvra' },
    ],
    [
      'unified_account',
      'UserSetAbstraction',
      [chain, 'address user', 'string abstraction', 'uint64 nonce'],
      { user: ownerAddress, abstraction: 'unifiedAccount' },
    ],
    [
      'approve_builder_fee',
      'ApproveBuilderFee',
      [chain, 'string maxFeeRate', 'address builder', 'uint64 nonce'],
      { maxFeeRate: '0.1%', builder: `0x${digest('builder').slice(0, 40)}` },
    ],
  ] as const;
  return steps.map(([step, name, fields, message], index) => {
    // The order keeps `orderNonce` itself and the three steps take the next three numbers, so no
    // two of them share a nonce.
    const nonce = orderNonce + index + 1;
    const signed = userActionTypedData(name, fields, { ...message, nonce });
    // The action repeats the signed message with the same nonce, and its type is the name with a
    // small first letter: "ApproveAgent" becomes "approveAgent".
    return {
      signer: ownerAddress,
      signed,
      record: {
        authorizationId: authorizationId(wish, step),
        kind: 'hip4_account_setup',
        preparationId: wish.preparationId,
        display: { title: name },
        step,
        ownerAddress,
        nonce,
        action: { type: `${name[0]?.toLowerCase()}${name.slice(1)}`, ...message, nonce },
        typedData: signed,
      },
    };
  });
}
