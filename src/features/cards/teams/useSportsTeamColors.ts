import { useUnistyles } from 'react-native-unistyles';
import type { HubGame, SportsTeam } from '@/core/sports/hubGame';
import { getTeamAccentColor, toRgba } from '@/core/sports/teamColors';
import { isLightColor } from '@/ui/keyboard/contrast';

interface SportsSideColors {
  home: string;
  away: string;
  draw: string;
}

/**
 * The colours of a game's sides. A team's colour that would drown in the theme's background gives way to the theme's,
 * and so does the away side's where it could be taken for the home side's.
 */
export function useSportsTeamColors({
  homeTeam,
  awayTeam,
}: Pick<HubGame, 'homeTeam' | 'awayTeam'>): SportsSideColors {
  const { colors } = useUnistyles().theme;
  const colorOf = (team: SportsTeam, fallback: string) => {
    const accent = getTeamAccentColor(team, fallback);
    return isLightColor(accent) === isLightColor(colors.background) ? fallback : accent;
  };
  const home = colorOf(homeTeam, colors.primary);
  const own = colorOf(awayTeam, colors.error);
  const away = [own, colors.error, colors.blue].find((color) => !areAlike(color, home)) ?? own;
  return { home, away, draw: colors.secondaryText };
}

/** Two reds side by side are one. */
function areAlike(one: string, other: string): boolean {
  const [a, b] = [one, other].map((color) => toRgba(color, 1).match(/\d+/g)?.map(Number) ?? []);
  return Math.hypot(...[0, 1, 2].map((index) => (a?.[index] ?? 0) - (b?.[index] ?? 0))) < 100;
}
