/*
 * Gathers the parts of the backend's REST API into one service, so that whoever sets up a sandbox
 * has to start only this one. Each part takes the sandbox and adds to it what it needs; nothing is
 * returned or kept here.
 */
import type { Sandbox, Service } from '../sandbox.ts';
import { chainPlatform } from './chains/chainPlatform.ts';
import { relay } from './chains/relay.ts';
import { solanaSponsorship } from './chains/solanaSponsorship.ts';
import { sponsorship } from './chains/sponsorship.ts';
import { swaps } from './chains/swaps.ts';
import { depositOptions } from './money/deposits.ts';
import { ramp } from './money/ramp.ts';
import { copyTrading } from './predictions/copyTrading.ts';
import { predictionMarkets } from './predictions/predictionMarkets.ts';
import { venueTrading } from './predictions/venueTrading.ts';
import { welcome } from './predictions/welcome.ts';
import { affiliate } from './rewards/affiliate.ts';
import { rewards } from './rewards/rewards.ts';
import { xp } from './rewards/xp.ts';
import { accountLinks } from './tokens/accountLinks.ts';
import { favorites } from './tokens/favorites.ts';
import { prices } from './tokens/prices.ts';
import { tokens } from './tokens/tokens.ts';
import { transactions } from './tokens/transactions.ts';

/**
 * A new family has to be imported and listed here, or restServices will not start it.
 */
const families: readonly Service[] = [
  chainPlatform,
  relay,
  sponsorship,
  solanaSponsorship,
  swaps,
  depositOptions,
  ramp,
  copyTrading,
  predictionMarkets,
  venueTrading,
  welcome,
  affiliate,
  rewards,
  xp,
  accountLinks,
  favorites,
  prices,
  tokens,
  transactions,
];

/** The families of the backend REST API that have no service of their own elsewhere. */
export function restServices(sandbox: Sandbox): void {
  // The families start one after the other in list order; if one throws, those after it are not
  // started.
  for (const family of families) family(sandbox);
}
