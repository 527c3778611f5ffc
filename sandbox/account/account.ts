/*
 * Passes the one sandbox to four parts in a fixed order; it returns nothing and keeps no state
 * itself.
 */
import type { Sandbox } from '../sandbox.ts';
import { appContent } from './appContent.ts';
import { chainArt } from './chainArt.ts';
import { users } from './users.ts';
import { walletRecords } from './walletRecords.ts';

/** The backend's app and user services. */
export function account(sandbox: Sandbox): void {
  appContent(sandbox);
  chainArt(sandbox);
  users(sandbox);
  walletRecords(sandbox);
}
