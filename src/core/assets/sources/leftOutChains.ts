import * as v from 'valibot';
import { anyRecord, FilledText, validItems, validValues } from '@/core/schemas';
import { loadPortfolioCache, savePortfolioCache } from '@/core/sdk/caches/portfolioSnapshot';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { type ChainPortfolioV2, readChainPortfolioV2 } from './chainPortfolio';

/** By then a chain that is still missing has nothing to tell. */
const STANDS_IN_MS = 600_000;

const Told = v.looseObject({ snapshots: validItems(v.looseObject({ chain: FilledText })) });
/** By chain: what the platform last told of it, as it came, and when. */
const LastTold = v.fallback(validValues(v.object({ snapshot: anyRecord(), at: v.number() })), {});

/**
 * Reads the platform's portfolio. A chain that it can't reach is missing there: for a while, what it told last stands in.
 * Else the money on that chain would vanish, and later read as a deposit.
 */
export async function readWithLeftOutChains(accountScope: string, body: unknown): Promise<ChainPortfolioV2> {
  const portfolio = readChainPortfolioV2(body);
  const { snapshots, ...others } = v.parse(Told, body);
  const owner = noteOwner();
  const scope = `${accountScope}|chains`;
  const lastTold = v.parse(LastTold, (await owner.settle(loadPortfolioCache(scope)))?.data);
  const now = serverNow();
  const told = Object.fromEntries(snapshots.map((snapshot) => [snapshot.chain, { snapshot, at: now }]));
  const leftOut = Object.entries(lastTold).filter(
    ([chain, { at }]) => !told[chain] && Math.abs(now - at) < STANDS_IN_MS,
  );
  if (!portfolio.isPartial) void savePortfolioCache(scope, { ...Object.fromEntries(leftOut), ...told });
  if (leftOut.length === 0) return portfolio;
  const standIns = leftOut.map(([, { snapshot }]) => snapshot);
  // Its own sums lack them.
  const read = readChainPortfolioV2({ ...others, snapshots: [...snapshots, ...standIns], totals: {} });
  return { ...read, isPartial: read.isPartial || portfolio.isPartial };
}
