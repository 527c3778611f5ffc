import { serverNow } from '@/core/serverClock';
import { onSignedOut } from '@/core/signOut';
import { waitAtMost } from '@/platform/timeLimit';

/** The venue's lists hear of a trade within one to three minutes, the chain within seconds. */
const LISTED_WITHIN_MS = 4 * 60_000;
/** A list waits no longer for a slow node. */
const LONGEST_LOOK_MS = 3000;

/** Whether the lists may still have to hear of what was traded then, in milliseconds by the server's clock. */
export const isFreshTrade = ({ at }: { at: number }): boolean =>
  Math.abs(serverNow() - at) < LISTED_WITHIN_MS;

/** What the chain last said of a wallet's shares, and when: it stands for a look that fails. */
const looks = new Map<string, { shares: number; at: number }>();
onSignedOut('shares on the chain', () => looks.clear());

/** How many shares of an outcome or a combo a wallet has. Undefined when the chain has said nothing since the last trade. */
export async function lookUpShares(
  wallet: string,
  tokenId: string,
  tradedAt: number,
): Promise<number | undefined> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const key = `${wallet} ${tokenId}`;
  const read = polygonService.getOutcomeShares(wallet, tokenId).then((shares) => {
    looks.set(key, { shares: Number(shares) / 1e6, at: serverNow() });
  });
  await waitAtMost(LONGEST_LOOK_MS, read).catch(() => undefined);
  const last = looks.get(key);
  return last && last.at >= tradedAt ? last.shares : undefined;
}
