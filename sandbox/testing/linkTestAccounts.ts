import { privateKeyToAddress } from 'viem/accounts';
import type { Sandbox } from '../sandbox.ts';
import {
  detectAccounts,
  linkAccounts,
  linkedAccountRecord,
  TEST_KEY,
} from '../world/venue/linkedAccounts.ts';
import { venueAccountOf } from '../world/venue/venueAccount.ts';

/** As the backend lists it; `holder` names it in `world/venue`. */
type TestAccount = ReturnType<typeof linkedAccountRecord> & { holder: string };

/**
 * For tests: links the two accounts of `TEST_KEY` to a person, a Safe with $120 and a deposit wallet with $45.
 * Unless `ready` is false they can trade at once. The key is not put on any device.
 */
export function linkTestAccounts(sandbox: Sandbox, personId: string, { ready = true } = {}) {
  const linked = linkAccounts(sandbox, personId, detectAccounts(sandbox, privateKeyToAddress(TEST_KEY)));
  return linked.map((account) => {
    if (ready)
      Object.assign(venueAccountOf(sandbox, account.holder), { isAuthorized: true, isApproved: true });
    return { ...linkedAccountRecord(sandbox, account), holder: account.holder };
  }) as [TestAccount, TestAccount];
}
