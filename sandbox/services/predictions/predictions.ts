import type { Sandbox, Service } from '../../sandbox.ts';
import { discovery } from './discovery/discovery.ts';
import { forYou } from './discovery/forYou.ts';
import { marketEvidence } from './discovery/marketEvidence.ts';
import { priceHistories } from './discovery/priceHistories.ts';
import { predictionsSocket } from './predictionsSocket.ts';
import { purchaseService } from './purchases/purchases.ts';
import { welcome } from './purchases/welcome.ts';
import { cashReads } from './trading/cashReads.ts';
import { combos } from './trading/combos.ts';
import { rewards } from './trading/rewards.ts';
import { venueTrading } from './trading/venueTrading.ts';

const parts: readonly Service[] = [
  discovery,
  marketEvidence,
  priceHistories,
  forYou,
  cashReads,
  rewards,
  purchaseService,
  combos,
  venueTrading,
  welcome,
  predictionsSocket,
];

/** Everything below `/api/v1/predictions`. */
export function predictions(sandbox: Sandbox): void {
  for (const part of parts) part(sandbox);
}
