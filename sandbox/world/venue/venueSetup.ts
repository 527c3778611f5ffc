import { digest, Refusal } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf, defaultVenueWallet } from '../chains/accounts.ts';
import { fund } from '../chains/faucet.ts';
import { mint } from '../chains/ledger.ts';
import { tokenBySymbol } from '../chains/tokens.ts';
import { hasHabit } from '../money/habits.ts';
import type { Person } from '../people/people.ts';
import { profileOf } from '../people/profiles.ts';
import { fillSafe } from './oldSafes.ts';
import { type VenueAccount, venueAccountOf } from './venueAccount.ts';

/** How a person's account on the venue comes to be: its deposit wallet, its approvals, and the Safe of earlier days. */

const setup = defineState(() => ({
  approvalDelayMs: 0,
  /** When the approvals that a person has sent take effect. */
  approvalsDue: new Map<string, number>(),
  safes: new Map<string, string>(),
}));

/** From now on, approvals take effect only this long after they were sent. */
export function delayApprovals(sandbox: Sandbox, delayMs: number): void {
  setup(sandbox).approvalDelayMs = delayMs;
}

/** The Safe that the person has or had. */
export const safeOf = (sandbox: Sandbox, personId: string): string | undefined =>
  setup(sandbox).safes.get(personId);

/** Where the person's deposit wallet is, or will be. */
export const depositWalletOf = (sandbox: Sandbox, personId: string): string =>
  safeOf(sandbox, personId) ? defaultVenueWallet(personId) : accountsOf(sandbox, personId).venue;

/** Makes the deposit wallet the one that trades. A Safe that it replaces keeps its money. */
export function deployDepositWallet(sandbox: Sandbox, person: Person): string {
  const wallet = depositWalletOf(sandbox, person.id);
  const safe = safeOf(sandbox, person.id);
  venueAccountOf(sandbox, person.id).isDeployed = true;
  Object.assign(profileOf(sandbox, person), {
    polymarketProxyAddress: wallet,
    polymarketWalletType: 'deposit',
    ...(safe && { polymarketLegacySafeAddress: safe }),
  });
  return wallet;
}

export function grantApprovals(sandbox: Sandbox, personId: string): void {
  setup(sandbox).approvalsDue.delete(personId);
  venueAccountOf(sandbox, personId).isApproved = true;
}

const CONFIRMED_AFTER_MS = 10_000;

/** How long the approvals of a wallet take to reach the chain, where nobody has steered that. */
export const approvalTimeOf = (sandbox: Sandbox, wallet: string): number =>
  hasHabit(sandbox, 'confirms-approvals-later', wallet.toLowerCase()) ? CONFIRMED_AFTER_MS : 0;

/** Takes a person's signed approvals. Sending them again does not make them later. */
export function submitApprovals(sandbox: Sandbox, personId: string): void {
  const { approvalsDue, ...steered } = setup(sandbox);
  const approvalDelayMs =
    steered.approvalDelayMs || approvalTimeOf(sandbox, depositWalletOf(sandbox, personId));
  if (approvalDelayMs === 0) grantApprovals(sandbox, personId);
  else if (!approvalsDue.has(personId)) approvalsDue.set(personId, sandbox.now() + approvalDelayMs);
}

/** Whether the backend knows that approvals are on their way: it then has none to sign. */
export const areApprovalsOut = (sandbox: Sandbox, personId: string): boolean =>
  setup(sandbox).approvalsDue.has(personId) &&
  approvalTimeOf(sandbox, depositWalletOf(sandbox, personId)) > 0;

export function grantDueApprovals(sandbox: Sandbox): void {
  for (const [personId, dueAt] of setup(sandbox).approvalsDue) {
    if (dueAt <= sandbox.now()) grantApprovals(sandbox, personId);
  }
}

/** The account as it stands now, late approvals included. */
export function readinessOf(sandbox: Sandbox, personId: string): VenueAccount {
  grantDueApprovals(sandbox);
  return venueAccountOf(sandbox, personId);
}

/** Leaves older dollars in the wallet that the person trades from: base units of USDC.e. */
export function giveUsdce(sandbox: Sandbox, person: Person, amount: bigint): void {
  const { asset } = tokenBySymbol('polygon', 'USDC.e');
  mint(sandbox, 'polygon', depositWalletOf(sandbox, person.id), asset, amount);
}

/** Leaves there what exchanges pay out, and the venue doesn't know: base units of plain USDC. */
export function giveStrayUsdc(sandbox: Sandbox, person: Person, amount: bigint): void {
  const { asset } = tokenBySymbol('polygon', 'USDC');
  mint(sandbox, 'polygon', depositWalletOf(sandbox, person.id), asset, amount);
}

/** Makes the person somebody who last traded from a Safe, and left 40 pUSD, 15 USDC.e and two positions in it. */
export function giveOldSafe(sandbox: Sandbox, person: Person): string {
  if (venueAccountOf(sandbox, person.id).isDeployed || safeOf(sandbox, person.id)) {
    throw new Refusal(409, 'ALREADY_SET_UP', `${person.email} has a wallet on the venue already.`);
  }
  fund(sandbox, person.id);
  const safe = `0x${digest('safe', person.id).slice(0, 40)}`;
  setup(sandbox).safes.set(person.id, safe);
  Object.assign(profileOf(sandbox, person), { polymarketProxyAddress: safe, polymarketWalletType: 'safe' });
  mint(sandbox, 'polygon', safe, tokenBySymbol('polygon', 'pUSD').asset, 40_000_000n);
  mint(sandbox, 'polygon', safe, tokenBySymbol('polygon', 'USDC.e').asset, 15_000_000n);
  fillSafe(sandbox, safe, 2);
  return safe;
}
