import type { Hex } from 'viem';
import { digest, notFound, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { enterMined } from '../chains/evm/chain.ts';
import { NETWORKS } from '../chains/evm/networks.ts';
import { mint } from '../chains/ledger.ts';
import { payoutOf } from '../markets/quotes.ts';
import { resolutionOf } from '../markets/world.ts';
import { hasHabit } from '../money/habits.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { VENUE_CONTRACTS } from './contracts.ts';
import { payWonCombos } from './heldCombos.ts';
import { LISTED_LATER_MS } from './listings.ts';
import {
  allHolders,
  type Position,
  positionsOf,
  redeem,
  toCash,
  venueAccountOf,
  walletOf,
} from './venueAccount.ts';
import { useUpNonce, walletNonce } from './venueWallet.ts';

/** Redemptions are transactions: they get their hash at once, and pay or revert a moment later. */

interface RedemptionSteering {
  delayMs: number;
  /** The transaction gets a hash and changes nothing. */
  reverts: boolean;
  /** Of the winning shares. */
  feeBps: number;
  /** What is signed. Default: as the person's wallet needs it. */
  form?: 'deposit' | 'safe';
}

export const USUAL_REDEMPTIONS: RedemptionSteering = {
  delayMs: 800,
  reverts: false,
  feeBps: 0,
  form: undefined,
};

export const redemptionSteering = defineState(() => ({ ...USUAL_REDEMPTIONS }));

export function steerRedemptions(sandbox: Sandbox, wishes: Partial<RedemptionSteering>): void {
  Object.assign(redemptionSteering(sandbox), wishes);
}

/** What one redemption hands in, in base units. */
export interface Claim {
  holder: string;
  parts: { position: Position; units: bigint }[];
  /** In cash, or what the shares are worth that are kept. */
  fee: bigint;
  /** Those shares. */
  feeShares?: bigint | undefined;
}

export interface Redemption extends Claim {
  hash: Hex;
  /** The Safe that it is a transaction of. */
  safe: Hex | undefined;
  dueAt: number;
  willRevert: boolean;
  state: 'pending' | 'paid' | 'reverted';
}

/** Every redemption that was sent. */
export const redemptionsOf = defineState((): Redemption[] => []);

interface ClaimRequest {
  conditionId: string;
  /** Without it, both outcomes of the market are meant. */
  tokenId?: string;
  /** By outcome; without them, all that is held. Shares beyond an amount stay. */
  amounts?: readonly bigint[];
}

export function readClaim(sandbox: Sandbox, holder: string, request: ClaimRequest): Claim {
  const { conditionId, tokenId, amounts } = request;
  const held = positionsOf(sandbox, holder).filter(
    (one) =>
      one.shares > 0 && one.place.market.conditionId === conditionId && (!tokenId || one.tokenId === tokenId),
  );
  if (held.length === 0) throw notFound('This position');
  const unitsHeld = (outcome: number) =>
    toCash(held.find(({ place }) => place.outcome === outcome)?.shares ?? 0);
  if (amounts && (amounts.every((units) => !units) || amounts.some((units, at) => units > unitsHeld(at)))) {
    throw new Refusal(422, 'INVALID_AMOUNTS', 'The amounts do not match the shares held.');
  }
  const parts = held
    .map((position) => ({ position, units: amounts?.[position.place.outcome] ?? toCash(position.shares) }))
    .filter(({ units }) => units > 0n);
  const payout = parts.reduce((sum, { position: { place }, units }) => {
    const resolution = resolutionOf(sandbox, place.market);
    return sum + (resolution ? (units * BigInt(2 * payoutOf(resolution, place.outcome))) / 2n : 0n);
  }, 0n);
  const { feeBps } = redemptionSteering(sandbox);
  const [first] = parts;
  const isInShares = tokenId && payout > 0n && hasHabit(sandbox, 'collection-fee-in-shares', conditionId);
  const rate = BigInt(isInShares ? feeBps || 100 : feeBps);
  return {
    holder,
    parts,
    fee: (payout * rate) / 10_000n,
    feeShares: isInShares && first ? (first.units * rate) / 10_000n : undefined,
  };
}

/** The backend counts what still waits for its block, too. */
export const nextSafeNonce = (sandbox: Sandbox, safe: Hex): number =>
  walletNonce(sandbox, safe) +
  redemptionsOf(sandbox).filter((one) => one.safe === safe && one.state === 'pending').length;

/** Whether one of a deposit wallet is under way. */
export const isRedeeming = (sandbox: Sandbox, wallet: string): boolean =>
  redemptionsOf(sandbox).some(
    ({ holder, safe, state }) =>
      state === 'pending' && !safe && walletOf(sandbox, holder).toLowerCase() === wallet.toLowerCase(),
  );

const LATE_BLOCK_MS = 14_000;

export function sendRedemption(sandbox: Sandbox, claim: Claim, safe?: Hex): Redemption {
  if (claim.parts.some(({ position }) => !resolutionOf(sandbox, position.place.market))) {
    throw new Refusal(409, 'NOT_RESOLVED', 'This market has not been decided yet.');
  }
  const { delayMs, reverts } = redemptionSteering(sandbox);
  const market = claim.parts[0]?.position.place.market.conditionId ?? '';
  const isLate = safe !== undefined && hasHabit(sandbox, 'safe-mined-late', market);
  const sent = redemptionsOf(sandbox);
  const redemption: Redemption = {
    ...claim,
    hash: `0x${digest('redemption', claim.holder, sent.length)}`,
    safe,
    dueAt: sandbox.now() + (isLate ? Math.max(delayMs, LATE_BLOCK_MS) : delayMs),
    willRevert: reverts,
    state: 'pending',
  };
  sent.push(redemption);
  payDueRedemptions(sandbox);
  return redemption;
}

export function payDueRedemptions(sandbox: Sandbox): void {
  payWonCombos(sandbox);
  collectByItself(sandbox);
  for (const redemption of redemptionsOf(sandbox)) {
    const { holder, parts, fee, hash, state, dueAt, willRevert } = redemption;
    if (state !== 'pending' || dueAt > sandbox.now()) continue;
    useUpNonce(sandbox, walletOf(sandbox, holder));
    // An earlier redemption may have taken the shares.
    const isCovered = parts.every(
      ({ position, units }) => units <= unitsOf(sandbox, holder, position.tokenId),
    );
    redemption.state = isCovered && !willRevert ? 'paid' : 'reverted';
    const status = redemption.state === 'paid' ? 1 : 0;
    enterMined(sandbox, NETWORKS.polygon, { hash, to: walletOf(sandbox, holder), status });
    if (redemption.state === 'reverted') continue;
    for (const { position, units } of parts) {
      // However late somebody looks.
      Object.assign(redeem(sandbox, holder, position.tokenId, Number(units) / 1e6), { hash, at: dueAt });
    }
    if (fee > 0n) mint(sandbox, 'polygon', walletOf(sandbox, holder), PREDICTION_CASH, -fee);
  }
}

const unitsOf = (sandbox: Sandbox, holder: string, tokenId: string): bigint =>
  toCash(positionsOf(sandbox, holder).find((one) => one.tokenId === tokenId)?.shares ?? 0);

/** So long after the end of a market the venue may collect what was won in it. */
const COLLECTED_AFTER_MS = 30_000;

/** The venue's AutoRedeemer: whoever has let it gets their winnings without asking. */
function collectByItself(sandbox: Sandbox): void {
  for (const holder of allHolders(sandbox)) {
    for (const { tokenId, place, shares } of positionsOf(sandbox, holder)) {
      const resolution = shares > 0 && resolutionOf(sandbox, place.market);
      if (!resolution || payoutOf(resolution, place.outcome) === 0) continue;
      const at = resolution.at + COLLECTED_AFTER_MS;
      const isSooner = redemptionsOf(sandbox).some(
        (one) => one.state === 'pending' && one.dueAt <= at && one.parts[0]?.position.tokenId === tokenId,
      );
      if (at > sandbox.now() || isSooner) continue;
      if (!hasHabit(sandbox, 'collects-by-itself', place.market.conditionId)) continue;
      if (!venueAccountOf(sandbox, holder).isApproved) continue;
      const hash: Hex = `0x${digest('collected by itself', holder, tokenId)}`;
      enterMined(sandbox, NETWORKS.polygon, { hash, to: VENUE_CONTRACTS.autoRedeemer, status: 1 });
      Object.assign(redeem(sandbox, holder, tokenId), { hash, at, listedLaterMs: LISTED_LATER_MS });
    }
  }
}
