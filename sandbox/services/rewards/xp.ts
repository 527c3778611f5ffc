/*
 * Gives XP by hand through a lever and serves the XP configuration, quotes and a person's log. The
 * lever writes to the same ledger that `/xp/logs` reads, so a gift shows up there beside XP earned
 * otherwise.
 */
import { backend, pageOf, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { personByEmail, requireCaller } from '../../world/people/people.ts';
import { awardXp, XP_CONFIG, xpFor, xpLogsOf } from '../../world/people/xpLedger.ts';

export function xp(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/xp',
    name: 'Award XP',
    about: 'Gives a person XP, as a finished task does.',
    fields: {
      email: field.email('Person'),
      xp: field.number('XP', { example: '25' }),
      label: field.optional(field.text('What for', { example: 'Daily check-in' })),
      deepLink: field.optional(field.text('Where its toast leads', { example: '/home' })),
    },
    run({ email, xp, label = 'Gift', deepLink }) {
      awardXp(sandbox, personByEmail(sandbox, email).person.id, 'gift', xp, label, deepLink);
      return { message: `${email} got ${xp} XP.` };
    },
  });
  backend(sandbox, (routes) => {
    routes.get('/rewards/xp-config', (c) => c.json({ success: true, data: XP_CONFIG }));
    routes.get('/rewards/xp-quote', (c) => {
      const { action = '', usdAmount, amount } = c.req.query();
      const usd = Number(usdAmount ?? amount);
      // Written as a negated `>=` so that NaN is refused as well as negative numbers; `usd < 0`
      // would let NaN through. With neither parameter given, `Number(undefined)` is NaN and the
      // answer is 400, while `usdAmount=0` passes.
      if (!(usd >= 0)) throw new Refusal(400, 'INVALID_REQUEST', 'usdAmount must be a number.');
      return c.json({ success: true, data: xpFor(action, usd) });
    });
    routes.get('/xp/logs', (c) => {
      const { items, pagination } = pageOf(c, xpLogsOf(sandbox, requireCaller(sandbox, c).id));
      return c.json({ success: true, data: items, total: pagination.total });
    });
  });
}
