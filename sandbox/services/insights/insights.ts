import type { Sandbox, Service } from '../../sandbox.ts';
import { catalogueReads } from './markets/catalogueReads.ts';
import { marketDetail } from './markets/marketDetail.ts';
import { marketLists } from './markets/marketLists.ts';
import { marketReads } from './markets/marketReads.ts';
import { writtenTexts } from './markets/writtenTexts.ts';
import { activities } from './signals/activities.ts';
import { signals } from './signals/signals.ts';
import { baskets } from './traders/baskets.ts';
import { highlights } from './traders/highlights.ts';
import { leaderboards } from './traders/leaderboards.ts';
import { performance } from './traders/performance.ts';
import { traderReads } from './traders/traderReads.ts';

/** Lists come before reads of one thing, whose paths would take a list's name for an id. */
const families: readonly Service[] = [
  catalogueReads,
  marketDetail,
  leaderboards,
  baskets,
  performance,
  highlights,
  traderReads,
  signals,
  activities,
  marketLists,
  marketReads,
  writtenTexts,
];

/** The data API: events and markets, and what can be said of them and of the people who trade them. */
export function insights(sandbox: Sandbox): void {
  for (const family of families) family(sandbox);
}
