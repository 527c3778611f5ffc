import type { SocialPost } from '@/core/social/records/postRecords';

type Traded = Pick<SocialPost, 'tradeRef' | 'marketRef'>;

/** The token that the author traded. */
export const getTradedTokenId = ({ tradeRef }: Pick<SocialPost, 'tradeRef'>): string | undefined =>
  (tradeRef?.side === 'NO' ? tradeRef.noTokenId : tradeRef?.tokenId) || undefined;

export const getTradedConditionId = ({ tradeRef, marketRef }: Traded): string | undefined =>
  tradeRef?.conditionId || marketRef.conditionId || undefined;
