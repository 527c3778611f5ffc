import type { Sandbox } from '../../sandbox.ts';
import { morningDigest } from './digest.ts';
import { ownAccount } from './ownAccount.ts';

/** The social backend. */
export function social(sandbox: Sandbox): void {
  ownAccount(sandbox);
  morningDigest(sandbox);
}
