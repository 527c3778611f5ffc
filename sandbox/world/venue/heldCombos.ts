import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { mint } from '../chains/ledger.ts';
import { DAY } from '../markets/catalogue/worldModel.ts';
import { comboEligibility } from '../markets/unified.ts';
import { allEvents, quoteOf, resolutionOf, type TokenPlace } from '../markets/world.ts';
import { PREDICTION_CASH } from '../tokens/catalogue.ts';
import { heardUntil, LISTED_AFTER_MS, LISTED_LATER_MS } from './listings.ts';
import { toCash, walletOf } from './venueAccount.ts';

/** Combos that accounts hold: several outcomes in one. A share pays a dollar if every one of them wins. */

export interface ComboLeg extends TokenPlace {
  /** The leg's own id in the catalogue of combos. */
  positionId: string;
}

/** Amounts are in millionths. */
export interface ComboEntry {
  kind: 'BUY' | 'SELL' | 'REDEEM';
  shares: bigint;
  dollars: bigint;
  at: number;
  hash: string;
  /** So long the venue's list doesn't tell of it. */
  listedLaterMs?: number;
}

export interface HeldCombo {
  holder: string;
  positionId: string;
  conditionId: string;
  legs: readonly ComboLeg[];
  entries: ComboEntry[];
}

/** By holder and legs: who buys the same picks again holds more of the same combo. */
const held = defineState(() => new Map<string, HeldCombo>());

type ComboResult = 'OPEN' | 'PARTIAL' | 'RESOLVED_WIN' | 'RESOLVED_LOSS';

export function legResultOf(sandbox: Sandbox, { market, outcome }: TokenPlace): ComboResult {
  const resolution = resolutionOf(sandbox, market);
  if (!resolution) return 'OPEN';
  return resolution.winner === outcome ? 'RESOLVED_WIN' : 'RESOLVED_LOSS';
}

/** One lost pick loses all; "PARTIAL" has won some and waits for the others. */
export function comboResultOf(sandbox: Sandbox, legs: readonly TokenPlace[]): ComboResult {
  const results = legs.map((leg) => legResultOf(sandbox, leg));
  if (results.includes('RESOLVED_LOSS')) return 'RESOLVED_LOSS';
  if (!results.includes('OPEN')) return 'RESOLVED_WIN';
  return results.includes('RESOLVED_WIN') ? 'PARTIAL' : 'OPEN';
}

export function chanceOf(sandbox: Sandbox, { market, outcome }: TokenPlace): number {
  const { price } = quoteOf(sandbox, market);
  return outcome === 0 ? price : 1 - price;
}

/** How likely it is that all of them win. */
export const jointChanceOf = (sandbox: Sandbox, legs: readonly TokenPlace[]): number =>
  legs.reduce((product, leg) => product * chanceOf(sandbox, leg), 1);

const nameOf = (legs: readonly ComboLeg[]) =>
  digest('combo', ...legs.map(({ positionId }) => positionId).sort());

/** The token of a combo, whoever holds it. Its first byte says what it is. */
export function comboTokenOf(legs: readonly ComboLeg[]): string {
  const name = nameOf(legs);
  return BigInt(`0x03${name.slice(0, 36)}${'0'.repeat(16)}${name.slice(36, 46)}`).toString();
}

/** Enters bought shares; the cash is the caller's concern. */
export function holdCombo(
  sandbox: Sandbox,
  holder: string,
  legs: readonly ComboLeg[],
  bought: Pick<NewEntry, 'shares' | 'dollars' | 'at'>,
): HeldCombo {
  const name = nameOf(legs);
  const key = `${holder}/${name}`;
  const combo = held(sandbox).get(key) ?? {
    holder,
    positionId: comboTokenOf(legs),
    conditionId: `0x${digest('combo condition', name)}`,
    legs,
    entries: [],
  };
  held(sandbox).set(key, combo);
  enter(sandbox, combo, { kind: 'BUY', ...bought });
  return combo;
}

type NewEntry = Omit<ComboEntry, 'at' | 'hash'> & { at?: number };

function enter(sandbox: Sandbox, combo: HeldCombo, entry: NewEntry): void {
  const hash = `0x${digest('combo entry', combo.holder, combo.positionId, combo.entries.length)}`;
  combo.entries.push({ at: sandbox.now(), ...entry, hash });
}

/** What is left of the shares, and what those cost. */
export function balanceOfCombo({ entries }: Pick<HeldCombo, 'entries'>): { shares: bigint; cost: bigint } {
  return entries.reduce(
    (sum, { kind, shares, dollars }) => {
      if (kind === 'BUY') return { shares: sum.shares + shares, cost: sum.cost + dollars };
      const left = sum.shares - shares;
      return { shares: left, cost: left > 0n ? (sum.cost * left) / sum.shares : 0n };
    },
    { shares: 0n, cost: 0n },
  );
}

/** Takes the shares and pays for them. */
export function cashInCombo(
  sandbox: Sandbox,
  combo: HeldCombo,
  entry: NewEntry & { kind: 'SELL' | 'REDEEM' },
): void {
  enter(sandbox, combo, entry);
  mint(sandbox, 'polygon', walletOf(sandbox, combo.holder), PREDICTION_CASH, entry.dollars);
}

const PAID_AFTER_MS = 90_000;

/** A won combo pays by itself, some time after its last pick was decided: nobody has to collect it. */
export function payWonCombos(sandbox: Sandbox, until = sandbox.now()): void {
  for (const combo of held(sandbox).values()) {
    const { shares } = balanceOfCombo(combo);
    if (shares === 0n || comboResultOf(sandbox, combo.legs) !== 'RESOLVED_WIN') continue;
    const decidedAt = Math.max(...combo.legs.map(({ market }) => resolutionOf(sandbox, market)?.at ?? 0));
    if (decidedAt + PAID_AFTER_MS > until) continue;
    cashInCombo(sandbox, combo, {
      kind: 'REDEEM',
      shares,
      dollars: shares,
      // However late somebody looks.
      at: Math.min(decidedAt + PAID_AFTER_MS, sandbox.now()),
      listedLaterMs: LISTED_LATER_MS,
    });
  }
}

/** What the venue's list has heard of. */
export const listCombos = (sandbox: Sandbox, holder: string): HeldCombo[] =>
  combosOf(sandbox, holder).flatMap((combo) => {
    const entries = combo.entries.filter(
      ({ at, listedLaterMs = 0 }) => at + listedLaterMs <= heardUntil(sandbox),
    );
    return entries.length > 0 ? { ...combo, entries } : [];
  });

export function combosOf(sandbox: Sandbox, holder: string): HeldCombo[] {
  payWonCombos(sandbox);
  return [...held(sandbox).values()].filter((combo) => combo.holder === holder);
}

/** The combo of exactly these legs, in any order. */
export function findHeldCombo(
  sandbox: Sandbox,
  holder: string,
  legPositionIds: readonly string[],
): HeldCombo | undefined {
  const key = [...legPositionIds].sort().join();
  return combosOf(sandbox, holder).find(
    ({ legs }) =>
      legs
        .map(({ positionId }) => positionId)
        .sort()
        .join() === key,
  );
}

/** Combinable outcomes of lasting events, the likelier side of each. */
function findLegs(sandbox: Sandbox, count: number): ComboLeg[] {
  const legs = allEvents(sandbox).flatMap((event): ComboLeg[] => {
    if (event.platform !== 'polymarket' || event.endsAt < sandbox.now() + DAY) return [];
    for (const market of event.markets) {
      const eligibility = comboEligibility(sandbox, market);
      if (eligibility.state !== 'eligible') continue;
      const outcome = quoteOf(sandbox, market).price >= 0.5 ? 0 : 1;
      return [{ market, outcome, positionId: eligibility.comboPositionIds[outcome] }];
    }
    return [];
  });
  return legs.slice(0, count);
}

/** Gives an account a combo that was bought earlier at today's odds, so no cash moves. */
export function giveCombo(sandbox: Sandbox, holder: string, { picks = 3, shares = 20 } = {}): HeldCombo {
  const legs = findLegs(sandbox, picks);
  const dollars = toCash(shares * jointChanceOf(sandbox, legs));
  const at = sandbox.now() - LISTED_AFTER_MS;
  return holdCombo(sandbox, holder, legs, { shares: toCash(shares), dollars, at });
}
