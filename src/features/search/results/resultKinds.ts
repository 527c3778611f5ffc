/*
 * Sorts search results by kind: whether one is a round, and whether it may be listed. Both tests
 * look at the result and at its action, since either can carry the mark.
 */
import type { PredictionSmartSearchResult } from '../answers/searchRecords';
import { isRoundPlatform } from '../searchRoutes';

/**
 * One mark of the three is enough; a missing platform is none.
 */
export const isRound = ({ type, action, platform }: PredictionSmartSearchResult): boolean =>
  type === 'up_or_down_market' || action.type === 'open_up_or_down' || isRoundPlatform(platform);

const isHyperliquid = (platform: string | undefined) => platform?.toLowerCase() === 'hyperliquid';

/** The search offers nothing of Hyperliquid's, though the backend may find it. */
export const isOffered = ({ platform, action }: PredictionSmartSearchResult): boolean =>
  !isHyperliquid(platform) && !(action.type === 'open_prediction' && isHyperliquid(action.platform));
