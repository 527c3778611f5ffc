import type { Sandbox } from '../../sandbox.ts';
import { accountLinks } from './accountLinks.ts';
import { pushTokens } from './pushTokens.ts';
import { users } from './users.ts';
import { walletRecords } from './walletRecords.ts';

/** What the backend keeps of a person: profile, linked accounts, bonuses and wallet records. */
export function account(sandbox: Sandbox): void {
  accountLinks(sandbox);
  pushTokens(sandbox);
  users(sandbox);
  walletRecords(sandbox);
}
