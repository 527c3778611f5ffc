import type { Sandbox } from '../sandbox.ts';
import { accountsOf } from '../world/chains/accounts.ts';
import { fund } from '../world/chains/faucet.ts';
import { type Person, personByEmail } from '../world/people/people.ts';
import { ensureWallets } from '../world/people/wallets.ts';
import { venueAccountOf } from '../world/venue/venueAccount.ts';
import { deployDepositWallet, giveOldSafe, grantApprovals } from '../world/venue/venueSetup.ts';

export interface FundedPerson extends Person {
  evm: `0x${string}`;
  solana: string;
  /** Their wallet on the prediction venue, which holds the cash for bets. */
  venue: `0x${string}`;
}

/** For tests: somebody with wallets and the starting money, who has not set up their venue account. */
export function fundedPerson(sandbox: Sandbox, email: string): FundedPerson {
  const { person } = personByEmail(sandbox, email);
  ensureWallets(sandbox, person.id);
  fund(sandbox, person.id);
  return { ...person, ...accountsOf(sandbox, person.id) } as FundedPerson;
}

/** For tests: somebody who can place a bet at once. */
export function readyPerson(sandbox: Sandbox, email: string): FundedPerson {
  const person = fundedPerson(sandbox, email);
  const venue = deployDepositWallet(sandbox, person) as `0x${string}`;
  venueAccountOf(sandbox, person.id).isAuthorized = true;
  grantApprovals(sandbox, person.id);
  return { ...person, venue };
}

/** For tests: somebody who still has a Safe, with money in it. `venue` is the deposit wallet that will replace it. */
export function oldSafePerson(sandbox: Sandbox, email: string): FundedPerson & { safe: `0x${string}` } {
  const person = fundedPerson(sandbox, email);
  return { ...person, safe: giveOldSafe(sandbox, person) as `0x${string}` };
}

/** The one-time code that was last sent to this address, read where a person would read it. */
export function lastCodeFor(sandbox: Sandbox, email: string): string | undefined {
  return sandbox.told.findLast((line) => line.includes(`code for ${email}`))?.slice(-6);
}
