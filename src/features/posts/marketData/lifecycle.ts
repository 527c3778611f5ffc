import { withTokenIds } from '@/core/markets/tokenIds';
import { parseJson, readText, type UnknownRecord } from '@/core/records';

/** Whether a post's market trades now, as its venue says. */
export interface SocialFeedLifecycle {
  status: 'open' | 'paused' | 'closed' | 'resolved' | 'status_unavailable';
  isTradable: boolean;
  isResolved: boolean;
  winningOutcome?: string;
}

export const isSameId = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' && typeof other === 'string' && one.toLowerCase() === other.toLowerCase();

const readTokenIds = (listed: unknown): unknown => (typeof listed === 'string' ? parseJson(listed) : listed);

/** A market has two tokens: the one beside this one. */
export function findOtherToken(market: UnknownRecord | undefined, tokenId: string): string | undefined {
  const tokenIds = readTokenIds(withTokenIds(market)?.clobTokenIds);
  if (!Array.isArray(tokenIds) || tokenIds.length !== 2 || !tokenIds.includes(tokenId)) return undefined;
  return readText(tokenIds.find((one) => one !== tokenId));
}

/** Reads the venue's record of a market. Throws when it is not the market that the post is about. */
export function readSocialFeedLifecycle(
  market: UnknownRecord | undefined,
  conditionId: string,
  tokenId: string,
): SocialFeedLifecycle {
  const listed = withTokenIds(market)?.clobTokenIds;
  const tokenIds = readTokenIds(listed);
  if (typeof listed === 'string' && tokenIds === undefined) {
    throw new Error('Market token identity unavailable');
  }
  const isThisMarket = isSameId(market?.conditionId, conditionId);
  if (!market || !isThisMarket || !Array.isArray(tokenIds) || !tokenIds.includes(tokenId)) {
    throw new Error('Market identity unavailable');
  }

  if (market.resolved === true || market.umaResolutionStatus === 'resolved') {
    const winningOutcome = readText(market.winningOutcome);
    return {
      status: 'resolved',
      isTradable: false,
      isResolved: true,
      ...(winningOutcome !== undefined && { winningOutcome }),
    };
  }
  const status = readOpenStatus(market);
  return { status, isTradable: status === 'open', isResolved: false };
}

/** Open only when the record says so in every field: what is missing proves nothing. */
function readOpenStatus({ closed, active, acceptingOrders }: UnknownRecord): SocialFeedLifecycle['status'] {
  if (closed === true || active === false) return 'closed';
  if (acceptingOrders === false) return 'paused';
  const isOpen = active === true && closed === false && acceptingOrders === true;
  return isOpen ? 'open' : 'status_unavailable';
}
