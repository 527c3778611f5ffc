import { backend, pageOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { XP_CONFIG, xpFor, xpLogsOf } from '../../world/people/xpLedger.ts';

export function xp(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.get('/rewards/xp-config', (c) => c.json({ success: true, data: XP_CONFIG }));
    routes.get('/rewards/xp-quote', (c) => {
      const { action = '', usdAmount, amount } = c.req.query();
      const usd = Number(usdAmount ?? amount);
      if (!(usd >= 0)) throw new Refusal(400, 'INVALID_REQUEST', 'usdAmount must be a number.');
      return c.json({ success: true, data: xpFor(action, usd) });
    });
    routes.get('/xp/logs', (c) => {
      const { items, pagination } = pageOf(c, xpLogsOf(sandbox, requireCaller(sandbox, c).id));
      return c.json({ success: true, data: items, total: pagination.total });
    });
  });
}
