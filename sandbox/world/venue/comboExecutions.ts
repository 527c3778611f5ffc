import { createRepeats, type Json, needText, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { mint } from '../chains/ledger.ts';
import { MINUTE } from '../markets/catalogue/worldModel.ts';
import { hasHabit } from '../money/habits.ts';
import { decimalText } from '../money/pockets.ts';
import type { TypedData } from '../money/signatures.ts';
import { steering } from '../money/steering.ts';
import type { Person } from '../people/people.ts';
import { recordDeed } from '../season/missions.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { findComboLeg, issuesOf, refuseIssues } from './comboLegs.ts';
import {
  balanceOfCombo,
  type ComboLeg,
  cashInCombo,
  comboResultOf,
  comboTokenOf,
  findHeldCombo,
  holdCombo,
  jointChanceOf,
} from './heldCombos.ts';
import { needPurchaseAllowed } from './orderTickets.ts';
import { venueAccountOf, venueCashOf, walletOf } from './venueAccount.ts';
import { COMBO_EXCHANGE, orderToSign } from './venueSigning.ts';

/** Requests for quote on combos: quoted, signed by the person, then carried out on chain. */

/** Who asks: the account that the app manages, or a linked one. */
export interface ComboTrader {
  person: Person;
  holder: string;
  signer: string;
  signatureType: number;
}

/** What changes hands, in millionths. */
interface ComboDeal {
  direction: 'BUY' | 'SELL';
  legs: ComboLeg[];
  /** Dollars for a buy, shares for a sale. */
  gives: bigint;
  /** Shares for a buy, dollars for a sale. */
  gets: bigint;
}

export interface ComboExecution extends ComboDeal {
  executionId: string;
  trader: ComboTrader;
  status: string;
  typedData: TypedData;
  quoteLastsMs: number;
  createdAt: number;
  updatedAt: number;
}

const QUOTING = ['created', 'connecting', 'authenticating', 'requesting_quote', 'quote_ready'];
const SETTLING = [
  'signature_received',
  'accepting_quote',
  'acceptance_unknown',
  'matched',
  'mined',
  'confirmed',
];

const COPIED_WITHIN_MS = 3000;

/** In which an execution can be held up. */
export const COMBO_STAGES: readonly string[] = [...QUOTING, ...SETTLING];

export const REFUSAL_CODES = {
  PLATFORM_CREDS_MISSING: 'Polymarket credentials are missing.',
  COMBOS_DISABLED: 'Combos are switched off.',
  DUPLICATE_REQUEST: 'The same request is being processed.',
  UPSTREAM_ERROR: 'rfq-gateway answered 502.',
} as const;

const state = defineState(() => ({
  executions: new Map<string, ComboExecution>(),
  repeats: createRepeats<ComboExecution>(),
  /** Every request for quote is refused with it. */
  refusal: null as keyof typeof REFUSAL_CODES | null,
  /** When each account has asked for quotes. */
  askedAt: new Map<string, number[]>(),
}));

export function refuseComboQuotes(sandbox: Sandbox, code: keyof typeof REFUSAL_CODES | null): void {
  state(sandbox).refusal = code;
}

/** From now on nobody knows of these executions; what they were doing stays undone. */
export function forgetCombos(sandbox: Sandbox, personId: string): number {
  const { executions } = state(sandbox);
  const own = [...executions.values()].filter(({ trader }) => trader.person.id === personId);
  for (const { executionId } of own) executions.delete(executionId);
  return own.length;
}

/** Brings every execution to where it stands by now. */
export function advanceCombos(sandbox: Sandbox): void {
  for (const execution of state(sandbox).executions.values()) advance(sandbox, execution);
}

function advance(sandbox: Sandbox, execution: ComboExecution): void {
  const { stageMs, stuckIn } = steering(sandbox);
  const now = sandbox.now();
  const stages = QUOTING.includes(execution.status) ? QUOTING : SETTLING;
  // A quote takes about as long as one stage of what follows.
  const duration = stages === QUOTING ? stageMs / QUOTING.length : stageMs;
  while (now >= execution.updatedAt + duration && execution.status !== stuckIn) {
    const place = stages.indexOf(execution.status);
    const next = place < 0 ? undefined : stages[place + 1];
    if (!next) break;
    execution.updatedAt += duration;
    execution.status = next;
    // Only a steered execution is ever in doubt.
    if (next === 'acceptance_unknown' && stuckIn !== next) execution.status = 'matched';
    if (execution.status === 'matched') execution.status = settle(sandbox, execution);
  }
  const isQuoted = execution.status === 'quote_ready';
  if (isQuoted && now >= execution.updatedAt + execution.quoteLastsMs) execution.status = 'quote_expired';
}

/** Moves cash and shares. Gives the status that follows. */
function settle(sandbox: Sandbox, { trader, direction, legs, gives, gets }: ComboExecution): string {
  const { endsIn } = steering(sandbox);
  if (endsIn) return endsIn;
  const { holder } = trader;
  if (direction === 'SELL') {
    const combo = findHeldCombo(sandbox, holder, idsOf(legs));
    // The same shares can be sold elsewhere by now, or the combo decided.
    if (!combo || !isOnSale(sandbox, legs) || balanceOfCombo(combo).shares < gives) return 'failed';
    cashInCombo(sandbox, combo, { kind: 'SELL', shares: gives, dollars: gets });
    return 'matched';
  }
  // The cash can be spent elsewhere by now.
  if (venueCashOf(sandbox, holder).free < gives) return 'failed';
  mint(sandbox, 'polygon', walletOf(sandbox, holder), PREDICTION_CASH, -gives);
  holdCombo(sandbox, holder, legs, { shares: gets, dollars: gives });
  recordDeed(sandbox, trader.person.id, 'combo_execution', Number(gives) / 1e6);
  return 'matched';
}

const idsOf = (legs: readonly ComboLeg[]) => legs.map(({ positionId }) => positionId);
const isOnSale = (sandbox: Sandbox, legs: readonly ComboLeg[]) =>
  ['OPEN', 'PARTIAL'].includes(comboResultOf(sandbox, legs));

const refuse = (code: string, message: string, status = 422) => new Refusal(status, code, message);

/** Answers a request for quote. The same key with the same request gives the same execution. */
export function requestCombo(
  sandbox: Sandbox,
  trader: ComboTrader,
  body: Json,
  key: string | undefined,
): ComboExecution {
  if (key !== body.idempotencyKey) {
    throw refuse('INVALID_REQUEST', 'The key must be the same in the header and in the body.', 400);
  }
  const { refusal, repeats } = state(sandbox);
  if (refusal) throw refuse(refusal, REFUSAL_CODES[refusal], refusal === 'UPSTREAM_ERROR' ? 502 : 409);
  return repeats.once(trader.holder, key, body, () => quote(sandbox, trader, body)).made;
}

const MOST_QUOTES_A_MINUTE = 15;

function needFewQuotes(sandbox: Sandbox, holder: string): void {
  const { askedAt } = state(sandbox);
  const now = sandbox.now();
  const latest = (askedAt.get(holder) ?? []).filter((at) => at > now - MINUTE);
  if (latest.length >= MOST_QUOTES_A_MINUTE) throw refuse('RATE_LIMITED', 'Too many quote requests.', 429);
  askedAt.set(holder, [...latest, now]);
}

/** What whoever makes the quotes keeps for themselves. It hardly ever is the same for the next one. */
const keptPart = (sandbox: Sandbox): number => 0.05 + 0.008 * margins(sandbox).next();
const margins = defineState((sandbox) => sandbox.chance('combo quotes'));

function quote(sandbox: Sandbox, trader: ComboTrader, body: Json): ComboExecution {
  needFewQuotes(sandbox, trader.holder);
  const maker = walletOf(sandbox, trader.holder);
  const names = (field: string, address: string) =>
    String(body[field]).toLowerCase() === address.toLowerCase();
  if (!venueAccountOf(sandbox, trader.holder).isAuthorized) {
    throw refuse('PLATFORM_CREDS_MISSING', REFUSAL_CODES.PLATFORM_CREDS_MISSING, 409);
  }
  if (!names('makerAddress', maker)) throw refuse('INVALID_MAKER', 'This maker is not your account.');
  if (!names('signerAddress', trader.signer) || body.signatureType !== trader.signatureType) {
    throw refuse('INVALID_SIGNER', 'This signer does not sign for your account.');
  }
  const deal = (body.direction === 'SELL' ? saleOf : purchaseOf)(sandbox, trader, body);
  const { preparationMs, quoteMs } = steering(sandbox);
  const now = sandbox.now();
  const execution: ComboExecution = {
    ...deal,
    executionId: stableId('combo', trader.holder, body.idempotencyKey, now),
    trader,
    status: 'created',
    typedData: toSign(sandbox, trader, deal, maker),
    quoteLastsMs: Math.min(preparationMs, quoteMs),
    createdAt: now,
    updatedAt: now,
  };
  state(sandbox).executions.set(execution.executionId, execution);
  advance(sandbox, execution);
  return execution;
}

function termsOf(body: Json) {
  const ids = Array.isArray(body.legPositionIds) ? body.legPositionIds.map(String) : [];
  const { unit, valueE6 } = (body.requestedSize ?? {}) as Json;
  const size = BigInt(/^\d+$/.test(String(valueE6)) ? needText({ valueE6 }, 'valueE6') : 0);
  return { ids, unit, size };
}

function purchaseOf(sandbox: Sandbox, { person, holder }: ComboTrader, body: Json): ComboDeal {
  const { ids, unit, size } = termsOf(body);
  const legs = ids.map((id) => findComboLeg(sandbox, id)).filter((leg) => leg !== undefined);
  if (body.direction !== 'BUY' || body.side !== 'YES' || unit !== 'notional') {
    throw refuse('INVALID_REQUEST', 'A combo is bought for an amount of dollars.', 400);
  }
  needPurchaseAllowed(sandbox, person);
  refuseIssues(issuesOf(sandbox, legs, ids.length));
  if (size < 1_000_000n) throw refuse('STAKE_TOO_SMALL', 'Minimum Combo stake is $1.');
  const { free } = venueCashOf(sandbox, holder);
  if (free < size) throw refuse('INSUFFICIENT_BALANCE', 'Insufficient balance for this Combo.');
  const price = Math.max(jointChanceOf(sandbox, legs), 0.001) / (1 - keptPart(sandbox));
  if (!hasHabit(sandbox, 'combo-shares-to-the-nearest', `${person.email}/${size}`)) {
    return { direction: 'BUY', legs, gives: size, gets: BigInt(Math.floor(Number(size) / price)) };
  }
  // At a price in hundredths of a cent, what so many shares cost can be a millionth more than the stake.
  const quoted = Number(price.toFixed(4));
  const gets = Math.round(Number(size) / quoted);
  const cost = BigInt(Math.ceil(Number((gets * quoted).toFixed(4))));
  return { direction: 'BUY', legs, gives: cost < free ? cost : free, gets: BigInt(gets) };
}

/** Somebody who has excluded themselves may still sell. */
function saleOf(sandbox: Sandbox, { holder }: ComboTrader, body: Json): ComboDeal {
  const { ids, unit, size } = termsOf(body);
  if (body.side !== 'YES' || unit !== 'shares' || size === 0n) {
    throw refuse('INVALID_REQUEST', 'A combo is sold by the share.', 400);
  }
  const combo = findHeldCombo(sandbox, holder, ids);
  if (!combo || balanceOfCombo(combo).shares < size) {
    throw refuse('INSUFFICIENT_SHARES', 'You do not hold that many shares of this Combo.');
  }
  const { legs } = combo;
  if (!isOnSale(sandbox, legs)) throw refuse('COMBO_RESOLVED', 'This Combo is decided and cannot be sold.');
  const worth = Number(size) * jointChanceOf(sandbox, legs);
  return {
    direction: 'SELL',
    legs: [...legs],
    gives: size,
    gets: BigInt(Math.floor(worth * (1 - keptPart(sandbox)))),
  };
}

function toSign(sandbox: Sandbox, trader: ComboTrader, deal: ComboDeal, wallet: string): TypedData {
  const { misprepares } = steering(sandbox);
  const now = sandbox.now();
  const maker = misprepares === 'wallet' ? `0x${'5'.repeat(40)}` : wallet;
  const order = {
    salt: String(now),
    maker,
    signer: trader.signatureType === 3 ? maker : trader.signer,
    tokenId: comboTokenOf(deal.legs),
    makerAmount: String(misprepares === 'amount' ? deal.gives * 10n : deal.gives),
    takerAmount: String(deal.gets),
    side: deal.direction === 'BUY' ? 0 : 1,
    signatureType: trader.signatureType,
    timestamp: String(now),
    metadata: `0x${'0'.repeat(64)}`,
    builder: `0x${'0'.repeat(64)}`,
  };
  return orderToSign(order, COMBO_EXCHANGE).typedData;
}

/** An execution of this account; anybody else's counts as none. */
export function needCombo(sandbox: Sandbox, holder: string, id: string): ComboExecution {
  const execution = state(sandbox).executions.get(id);
  if (execution?.trader.holder !== holder) throw notFound('This combo');
  advance(sandbox, execution);
  return execution;
}

/** For whoever asks how it stands: the backend may read from a copy that is some seconds behind. */
export function readCombo(sandbox: Sandbox, holder: string, id: string): ComboExecution {
  const execution = needCombo(sandbox, holder, id);
  const isNew = sandbox.now() < execution.createdAt + COPIED_WITHIN_MS;
  if (isNew && hasHabit(sandbox, 'new-combo-found-later', execution.trader.person.email)) {
    throw notFound('This combo');
  }
  return execution;
}

/** Hands over a signature that has been checked. One that comes too late, or again, changes nothing. */
export function acceptComboSignature(sandbox: Sandbox, execution: ComboExecution): void {
  if (execution.status !== 'quote_ready') return;
  if (execution.direction === 'BUY') needPurchaseAllowed(sandbox, execution.trader.person);
  execution.status = 'signature_received';
  execution.updatedAt = sandbox.now();
}

/** Only what nobody has signed can be cancelled. */
export function cancelCombo(execution: ComboExecution): { success: boolean } {
  const success = QUOTING.includes(execution.status);
  if (success) execution.status = 'canceled';
  return { success };
}

const iso = (at: number) => new Date(at).toISOString();

export const comboExecutionRecord = (execution: ComboExecution): Json => ({
  executionId: execution.executionId,
  status: execution.status,
  legs: execution.legs.map(({ market, outcome }) => ({
    conditionId: market.conditionId,
    title: market.question,
    outcome: market.outcomes[outcome],
  })),
  ...(execution.direction === 'BUY' && { stakeUsd: decimalText(execution.gives) }),
  // Of a sale, what the shares fetch.
  payoutUsd: decimalText(execution.gets),
  ...(execution.status === 'quote_ready' && {
    quote: {
      typedData: execution.typedData,
      expiresAt: iso(execution.updatedAt + execution.quoteLastsMs),
    },
  }),
  ...(['failed', 'rejected', 'unavailable'].includes(execution.status) && {
    error: { message: 'Nobody took the other side of this combo.' },
  }),
  createdAt: iso(execution.createdAt),
  updatedAt: iso(execution.updatedAt),
});
