import { serverNow } from '@/core/serverClock';

/**
 * Most nodes find a transaction by its hash only among the last 2,350,000 blocks: for some twelve days on BNB Chain, and for
 * less where blocks come faster.
 */
const FINDABLE_MS = 2 * 86_400_000;

/** Whether a transaction is so old that a node that doesn't find it may only have forgotten it. */
export const mayBeForgotten = (signedAt: number, now = serverNow()): boolean => now - signedAt > FINDABLE_MS;
