import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';

interface Outcome {
  label: string;
  tokenId?: string;
  noTokenId?: string;
  comboPositionId?: string;
  comboSide?: 'YES' | 'NO';
  comboOppositePositionId?: string;
  comboOppositeSide?: 'YES' | 'NO';
}

/**
 * Each outcome is bought by a token of its own. A row may name its market's pair of tokens in both outcomes alike,
 * the first outcome's before the other's; taken as it stands, "No" would then buy Yes.
 */
export function withOwnTokens<Row extends Outcome>(outcomes: readonly Row[]): Row[] {
  return outcomes.map((outcome, place) => {
    const { label, tokenId, noTokenId } = outcome;
    const twin = outcomes.findIndex(
      (other, index) => index !== place && tokenId && other.tokenId === tokenId,
    );
    if (twin < 0) return outcome;
    const isSecond = isYesNoName(label) ? label.trim().toLowerCase() === 'no' : twin < place;
    if (!isSecond) return outcome;
    const own = { ...outcome, tokenId: noTokenId, noTokenId: tokenId };
    // Its place in a combo is named in the same way as its token.
    return outcomes[twin]?.comboPositionId === outcome.comboPositionId ? withOwnCombo(own) : own;
  });
}

const withOwnCombo = <Row extends Outcome>(outcome: Row): Row => ({
  ...outcome,
  comboPositionId: outcome.comboOppositePositionId,
  comboSide: outcome.comboOppositeSide,
  comboOppositePositionId: outcome.comboPositionId,
  comboOppositeSide: outcome.comboSide,
});
