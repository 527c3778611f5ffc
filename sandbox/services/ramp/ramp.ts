/*
 * Sets up purchases for one sandbox: a repeating tick carries out deliveries that have fallen due,
 * the four groups of routes are registered on one backend, and the levers are added apart from
 * them. Nothing is kept here; each part gets the same sandbox and finds its state through it.
 */
import { backend } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { deliverRampOrders } from '../../world/ramp/rampOrders.ts';
import { catalogueRoutes } from './catalogueRoutes.ts';
import { checkoutRoutes } from './checkoutRoutes.ts';
import { coinbaseRoutes } from './coinbaseRoutes.ts';
import { moonPayRoutes } from './moonPayRoutes.ts';
import { rampLevers } from './rampLevers.ts';

/** Crypto for ordinary money, through several providers. Their own pages are in `providerPages/`. */
export function ramp(sandbox: Sandbox): void {
  sandbox.onTick(1000, () => deliverRampOrders(sandbox));
  backend(sandbox, (routes) => {
    catalogueRoutes(sandbox, routes);
    moonPayRoutes(sandbox, routes);
    coinbaseRoutes(sandbox, routes);
    checkoutRoutes(sandbox, routes);
  });
  rampLevers(sandbox);
}
