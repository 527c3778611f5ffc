/*
 * Puts the predictions backend together by calling each listed service once with the same sandbox.
 * A service adds its own routes or socket handlers to that sandbox and returns nothing. An
 * exception thrown by one ends the loop, so those after it aren't set up.
 */
import type { Sandbox, Service } from '../../sandbox.ts';
import { crossVenue } from './discovery/crossVenue.ts';
import { discovery } from './discovery/discovery.ts';
import { forYou } from './discovery/forYou.ts';
import { marketEvidence } from './discovery/marketEvidence.ts';
import { priceHistories } from './discovery/priceHistories.ts';
import { predictionsSocket } from './predictionsSocket.ts';
import { purchaseService } from './purchases/purchases.ts';
import { welcome } from './purchases/welcome.ts';
import { accountLists } from './trading/accountLists.ts';
import { accountSetup } from './trading/accountSetup.ts';
import { cashReads } from './trading/cashReads.ts';
import { comboHoldings } from './trading/comboHoldings.ts';
import { combos } from './trading/combos.ts';
import { legacySafe } from './trading/legacySafe.ts';
import { managedTransfers } from './trading/managedTransfers.ts';
import { pnlHistory } from './trading/pnlHistory.ts';
import { positions } from './trading/positions.ts';
import { rewards } from './trading/rewards.ts';
import { venueOrders } from './trading/venueOrders.ts';
import { venueRedemptions } from './trading/venueRedemptions.ts';

/**
 * A service has no effect until it is listed here. They are called from top to bottom, so a
 * service that relies on another's set-up must stand below it.
 */
const parts: readonly Service[] = [
  discovery,
  crossVenue,
  marketEvidence,
  priceHistories,
  forYou,
  accountSetup,
  cashReads,
  accountLists,
  rewards,
  purchaseService,
  combos,
  comboHoldings,
  legacySafe,
  managedTransfers,
  pnlHistory,
  positions,
  venueOrders,
  venueRedemptions,
  welcome,
  predictionsSocket,
];

/** Everything below `/api/v1/predictions`. */
export function predictions(sandbox: Sandbox): void {
  for (const part of parts) part(sandbox);
}
