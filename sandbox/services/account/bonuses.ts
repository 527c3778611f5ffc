/*
 * Keeps lists of dollar bonuses for people, lets them be claimed within seven days and pays them
 * out in USDC. No timer runs here: a claim marks the bonus as processing, and the payment happens
 * during that same call or during a later read of the list. The lists live in one map for each
 * sandbox, keyed by person id. Readers get the stored array and objects themselves, so whatever is
 * changed on them stays changed.
 */
import { parseUnits } from 'viem';
import { notFound, Refusal, stableId } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { credit } from '../../world/money/holdings.ts';
import { type Person, personByEmail } from '../../world/people/people.ts';
import { LISTED_TOKENS } from '../../world/tokens/catalogue.ts';

/** An amount that the backend holds for a person until it expires. */
export interface SurpriseBonus {
  id: string;
  /** US dollars, as decimal text. */
  amount: string;
  /** "processing" is claimed, and paid a little later. */
  status: 'pending' | 'processing' | 'claimed';
  createdAt: string;
  expiresAt: string;
  claimedAt: string | null;
  claimTxId: string | null;
}

const DAY = 86_400_000;
/**
 * Milliseconds between a late claim and its payment.
 */
const PAID_AFTER = 8000;
const held = defineState(() => new Map<string, SurpriseBonus[]>());

function newBonus(personId: string, amount: string, createdAt: number): SurpriseBonus {
  return {
    id: stableId('bonus', personId, createdAt),
    amount,
    status: 'pending',
    createdAt: new Date(createdAt).toISOString(),
    expiresAt: new Date(createdAt + 7 * DAY).toISOString(),
    claimedAt: null,
    claimTxId: null,
  };
}

/** A person's bonuses, newest first. Everybody is welcomed with one. */
export function bonuses(sandbox: Sandbox, { id, createdAt }: Person): SurpriseBonus[] {
  // Reading also settles: a claim that has waited long enough is paid here, before the list goes
  // out. An empty list counts as known, so the welcome bonus is not handed out again.
  const known = held(sandbox).get(id);
  if (known) {
    for (const bonus of known) payWhatIsDue(sandbox, id, bonus);
    return known;
  }
  const welcome = [newBonus(id, '5.00', createdAt)];
  held(sandbox).set(id, welcome);
  return welcome;
}

/** Pays the bonus in USDC, to the person's Solana wallet. */
export function claimBonus(
  sandbox: Sandbox,
  person: Person,
  bonusId: string,
  { claimTxId }: Record<string, unknown>,
): SurpriseBonus {
  const bonus = bonuses(sandbox, person).find(({ id }) => id === bonusId);
  if (!bonus) throw notFound('This bonus');
  if (bonus.status !== 'pending') throw new Refusal(409, 'ALREADY_CLAIMED', 'This bonus was claimed before.');
  // The exact moment of expiry is already too late.
  if (Date.parse(bonus.expiresAt) <= sandbox.now())
    throw new Refusal(410, 'EXPIRED', 'This bonus has expired.');
  Object.assign(bonus, {
    status: 'processing',
    claimedAt: new Date(sandbox.now()).toISOString(),
    claimTxId: typeof claimTxId === 'string' ? claimTxId : null,
  });
  const isLate = hasHabit(sandbox, 'bonus-paid-later', `${person.email} ${bonus.amount}`);
  // A wait of 0 pays within this call, so the answer already says "claimed". A late one stays
  // "processing" until a read at least 8 seconds on.
  payWhatIsDue(sandbox, person.id, bonus, isLate ? PAID_AFTER : 0);
  return bonus;
}

function payWhatIsDue(sandbox: Sandbox, personId: string, bonus: SurpriseBonus, after = PAID_AFTER): void {
  const { status, claimedAt, amount } = bonus;
  // With the default wait, a read 5000 ms after the claim does nothing, and one at 8000 ms pays.
  // Bonuses that are pending or already claimed stop here too.
  if (status !== 'processing' || sandbox.now() - Date.parse(claimedAt ?? '') < after) return;
  const usdc = LISTED_TOKENS.find(({ chainID, symbol }) => chainID === 'solana' && symbol === 'USDC');
  if (!usdc) throw new Error('USDC is not listed on Solana');
  credit(sandbox, personId, usdc, parseUnits(amount, usdc.decimals));
  // This ends "processing", so the next read cannot credit the same bonus again. If an earlier
  // step throws, the status stays and a later read tries once more.
  bonus.status = 'claimed';
}

export function bonusLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/surprise-bonuses',
    name: 'Give a surprise bonus',
    about: 'Holds another bonus for somebody, which their next spin wins.',
    fields: { email: field.email('Person'), amount: field.amount('Dollars', { example: '5.00' }) },
    run({ email, amount }) {
      const { person } = personByEmail(sandbox, email);
      // Goes through bonuses() so that the welcome bonus exists first; the new one goes in front
      // to keep the newest first.
      bonuses(sandbox, person).unshift(newBonus(person.id, amount, sandbox.now()));
      return { message: `$${amount} wait for ${email}.` };
    },
  });
  addLever(sandbox, {
    path: '/surprise-bonuses',
    method: 'DELETE',
    name: 'Take the surprise bonuses back',
    about: 'Leaves somebody without a bonus to claim.',
    fields: { email: field.email('Person') },
    run({ email }) {
      const { person } = personByEmail(sandbox, email);
      // Bonuses in processing stay, or a claim on its way would never be paid.
      const claimed = bonuses(sandbox, person).filter(({ status }) => status !== 'pending');
      held(sandbox).set(person.id, claimed);
      return { message: `Nothing waits for ${email}.` };
    },
  });
}
