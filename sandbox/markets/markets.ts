/*
 * Puts the prediction markets together from separate services, which cover events, money, sports
 * and the movement of the world. They are all given the same sandbox, through which they share
 * state.
 */
import type { Sandbox, Service } from '../sandbox.ts';
import { artwork } from './events/art.ts';
import { discovery } from './events/discovery.ts';
import { forYou } from './events/forYou.ts';
import { hip4 } from './events/hip4.ts';
import { marketDetail } from './events/marketDetail.ts';
import { priceHistories } from './events/priceHistories.ts';
import { upOrDown } from './events/upOrDown.ts';
import { accountOperations } from './money/accountOperations.ts';
import { cashOutService } from './money/cashOuts.ts';
import { cashReads } from './money/cashReads.ts';
import { combos } from './money/combos.ts';
import { purchaseService } from './money/purchases.ts';
import { rewards } from './money/rewards.ts';
import { moneyControls } from './money/steering.ts';
import { sports } from './sports/sports.ts';
import { movingMarkets } from './world/world.ts';

/**
 * A service takes effect only when it is listed here. They are set up from top to bottom, which
 * also decides the order of the levers they declare.
 */
const families: readonly Service[] = [
  artwork,
  discovery,
  marketDetail,
  priceHistories,
  hip4,
  upOrDown,
  sports,
  forYou,
  cashReads,
  rewards,
  purchaseService,
  cashOutService,
  combos,
  accountOperations,
  moneyControls,
  movingMarkets,
];

/** Everything about prediction markets: one world, seen through many reads, and the money that moves in it. */
export function markets(sandbox: Sandbox): void {
  for (const family of families) family(sandbox);
}
