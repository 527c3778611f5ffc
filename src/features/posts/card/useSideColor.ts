import { useUnistyles } from 'react-native-unistyles';
import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import type { SocialPost } from '@/core/social/records/postRecords';
import type { HubGame } from '@/core/sports/hubGame';
import { getOutcomeColorForLabel } from '@/core/sports/teamColors';
import { inEnglish } from '@/core/translate';
import { useSportsTeamColors } from '@/features/cards/teams/useSportsTeamColors';
import { getCalledSide } from './marketTexts';
import { getSocialFeedOutcomeLabel } from './outcomeLabel';

const NOBODY = { id: '', name: '' };
const NO_GAME = { homeTeam: NOBODY, awayTeam: NOBODY };

/** The colour of what the author traded: a team's own where it is a team, else that of yes or no. */
export function useSideColor(post: SocialPost, game: HubGame | null): string {
  const { colors } = useUnistyles().theme;
  const { home, away, draw } = useSportsTeamColors(game ?? NO_GAME);
  const side = getCalledSide(post);
  const sideColor = side === 'NO' ? colors.down : colors.up;
  // "Not Elks" names a team, but is no bet on it.
  const isAgainst = side === 'NO' && (!post.tradeCard || isYesNoName(post.tradeCard.outcomeLabel));
  if (!game || isAgainst) return sideColor;
  return getOutcomeColorForLabel(
    getSocialFeedOutcomeLabel(post, game, inEnglish),
    game,
    { homeColor: home, awayColor: away, drawColor: draw },
    sideColor,
  );
}
