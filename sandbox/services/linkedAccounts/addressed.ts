import type { Context } from 'hono';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { needLinkedAccount } from '../../world/venue/linkedAccounts.ts';

export const ACCOUNT = '/v2/linked-accounts/:account';

/** The caller, and the account of theirs that the path names. */
export function addressed(sandbox: Sandbox, c: Context) {
  const person = requireCaller(sandbox, c);
  return { person, account: needLinkedAccount(sandbox, person.id, c.req.param('account')) };
}
