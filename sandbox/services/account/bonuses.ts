import { notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import type { Person } from '../../world/people/people.ts';

/** An amount that the backend holds for a person until it expires. */
export interface SurpriseBonus {
  id: string;
  /** US dollars, as decimal text. */
  amount: string;
  status: 'pending' | 'claimed';
  createdAt: string;
  expiresAt: string;
  claimedAt: string | null;
  claimTxId: string | null;
}

const DAY = 86_400_000;
const held = defineState(() => new Map<string, SurpriseBonus[]>());

/** A person's bonuses, newest first. Everybody is welcomed with one. */
export function bonuses(sandbox: Sandbox, { id, createdAt }: Person): SurpriseBonus[] {
  const known = held(sandbox).get(id);
  if (known) return known;
  const welcome: SurpriseBonus = {
    id: stableId('bonus', id),
    amount: '5.00',
    status: 'pending',
    createdAt: new Date(createdAt).toISOString(),
    expiresAt: new Date(createdAt + 7 * DAY).toISOString(),
    claimedAt: null,
    claimTxId: null,
  };
  held(sandbox).set(id, [welcome]);
  return [welcome];
}

export function claimBonus(
  sandbox: Sandbox,
  person: Person,
  bonusId: string,
  { claimTxId }: Record<string, unknown>,
): SurpriseBonus {
  const bonus = bonuses(sandbox, person).find(({ id }) => id === bonusId);
  if (!bonus) throw notFound('This bonus');
  if (bonus.status === 'claimed') throw new Refusal(409, 'ALREADY_CLAIMED', 'This bonus was claimed before.');
  if (Date.parse(bonus.expiresAt) <= sandbox.now())
    throw new Refusal(410, 'EXPIRED', 'This bonus has expired.');
  return Object.assign(bonus, {
    status: 'claimed',
    claimedAt: new Date(sandbox.now()).toISOString(),
    claimTxId: typeof claimTxId === 'string' ? claimTxId : null,
  });
}
