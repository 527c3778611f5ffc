import { type OrderData, reviewOrder } from '@/core/chains/venue/orderReviews';
import { getShareKind } from '@/core/chains/venue/polymarket';
import { readList, readRecord, readText } from '@/core/records';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import type { Review } from '@/core/wallet/signing/review';
import { type ComboDraftPick, sameComboId } from '../draft/comboPick';
import { isOtherCombo, readTokenId } from './boughtTokens';
import type { ComboAccount } from './comboAccount';

/** What the person sees and agrees to, in millionths as text. */
export interface ComboTerms {
  direction: 'BUY' | 'SELL';
  /** Dollars for a buy, shares for a sale. */
  gives: string;
  /** Shares for a buy, each of which pays a dollar if every pick wins; dollars for a sale. */
  gets: string;
  /** Of a combo that is held: its token, and those of its picks. */
  held?: { positionId: string; legPositionIds: readonly string[] };
  /** Of one that is bought. Its token is known only to those who make it, so the quote's own list has to do. */
  picks?: readonly Pick<ComboDraftPick, 'conditionId' | 'comboPositionId'>[];
  /** Told the token that the quote names, when it is compared. */
  onToken?(tokenId: bigint): void;
}

/** For the signature of a quote: nothing but what is on screen changes hands. `legs` are the picks that it names. */
export const reviewComboQuote = <Data extends OrderData>(
  legs: unknown,
  { makerAddress }: ComboAccount,
  { direction, gives, gets, held, picks, onToken }: ComboTerms,
): Review<Data> => {
  /** A token that can't be read can't be compared either. */
  const isHeld = (tokenId: bigint) =>
    held !== undefined &&
    readTokenId(held.positionId) === String(tokenId) &&
    !isOtherCombo(makerAddress, tokenId, held.legPositionIds);
  return reviewOrder<Data>({
    subject: 'combo',
    isCombo: true,
    makers: [makerAddress],
    compare(order) {
      onToken?.(order.tokenId);
      // Shares are counted in millionths, and what those cost is rounded up. Nobody can sell more than they hold.
      const most = BigInt(gives) + (direction === 'BUY' ? ROUNDING : 0n);
      return [
        // The same contract trades the shares of single markets.
        getShareKind(order.tokenId) !== 'combo' && `token ${order.tokenId}, which is no combo`,
        order.side !== (direction === 'BUY' ? 0 : 1) && `side ${order.side}`,
        order.gives > most && `gives ${order.gives} instead of ${gives}`,
        // What comes in may have been shown in whole cents.
        order.gets + ROUNDING < BigInt(gets) && `gets ${order.gets} instead of ${gets}`,
        direction === 'SELL' && !isHeld(order.tokenId) && `token ${order.tokenId}`,
        picks && !areSamePicks(readList(legs), picks) && 'other picks',
      ];
    },
  });
};

/** Also true where the quote doesn't name its picks in a way that is known. */
function areSamePicks(legs: readonly unknown[], picks: NonNullable<ComboTerms['picks']>): boolean {
  const named = legs.map((leg) => {
    const { positionId, conditionId } = readRecord(leg) ?? {};
    return { comboPositionId: readText(positionId), conditionId: readText(conditionId) };
  });
  return (['comboPositionId', 'conditionId'] as const).every((name) => {
    const ids = named.flatMap((leg) => leg[name] ?? []);
    if (ids.length === 0) return true;
    const isPicked = (id: string) => picks.some((pick) => sameComboId(pick[name], id));
    return ids.length === picks.length && ids.every(isPicked);
  });
}
