import { useUnistyles } from 'react-native-unistyles';
import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import { inEnglish } from '@/core/markets/translate';
import { getOutcomeColorForLabel } from '@/features/share/teamColors';
import type { HubGame } from '@/features/sports/hubGame';
import { useSportsTeamColors } from '@/features/sports/teams/useSportsTeamColors';
import type { SocialPost } from '../postRecords';
import { getSocialFeedOutcomeLabel } from './outcomeLabel';

const NOBODY = { id: '', name: '' };
const NO_GAME = { homeTeam: NOBODY, awayTeam: NOBODY };

/** The colour of what the author traded: a team's own where it is a team, else that of yes or no. */
export function useSideColor(post: SocialPost, game: HubGame | null): string {
  const { colors } = useUnistyles().theme;
  const { home, away, draw } = useSportsTeamColors(game ?? NO_GAME);
  const side = post.tradeRef?.side ?? post.tradeCard?.side;
  const sideColor = side === 'NO' ? colors.down : colors.up;
  // "Not Elks" names a team, but is no bet on it.
  const isAgainst = side === 'NO' && isYesNoName(post.tradeCard?.outcomeLabel);
  if (!game || isAgainst) return sideColor;
  return getOutcomeColorForLabel(
    getSocialFeedOutcomeLabel(post, game, inEnglish),
    game,
    { homeColor: home, awayColor: away, drawColor: draw },
    sideColor,
  );
}
