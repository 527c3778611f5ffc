import { levers } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { faultLevers } from './faultLevers.ts';
import { leverPage } from './leverPage.ts';
import { marketLevers } from './marketLevers.ts';
import { moneyLevers } from './moneyLevers.ts';
import { orderLevers } from './orderLevers.ts';

/** The sandbox's own page, and the levers that belong to no one service. Not part of the real world. */
export function controls(sandbox: Sandbox): void {
  sandbox.app.get('/', (c) => c.html(leverPage(levers(sandbox))));
  sandbox.app.get('/sandbox/told', (c) => c.json(sandbox.told));
  moneyLevers(sandbox);
  marketLevers(sandbox);
  orderLevers(sandbox);
  faultLevers(sandbox);
}
