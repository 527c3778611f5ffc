/*
 * Records a caller's transaction and answers with the XP it earned. The hash is looked up under
 * the caller's id and remembered before the XP is worked out, so a repeat is answered as a
 * duplicate and earns nothing, while another person can still report the same hash.
 */
import { backend, bodyOf } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { awardXp, xpFor } from '../../world/people/xpLedger.ts';

/** Transactions that were recorded, by person and hash; each earns XP once. */
const recorded = defineState(() => new Set<string>());

export function transactions(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post('/transactions/record', async (c) => {
      const person = requireCaller(sandbox, c);
      const body = await bodyOf(c);
      const hash = body.txHash ?? body.signature ?? body.hash;
      const name = `${person.id}/${String(hash)}`;
      // Only a string hash can be a duplicate; a body without one is recorded anew each time.
      if (typeof hash === 'string' && recorded(sandbox).has(name)) return c.json({ status: 'duplicate' });
      recorded(sandbox).add(name);
      const action = String(body.type ?? body.action ?? '');
      const { xp } = xpFor(action, Number(body.usdAmount ?? body.amountUsd ?? 0));
      if (xp === 0) return c.json({ status: 'recorded' });
      awardXp(sandbox, person.id, action, xp, `Completed ${action}`);
      return c.json({ status: 'recorded', xpAwarded: xp, xpReason: `Completed ${action}` });
    });
  });
}
