import { normalizeWords } from '@/core/words';
import type { HubGame, SportsMarket, SportsTeam } from './hubGame';
import { findWinnerAskedFor } from './moneyline';
import { NATIONAL_TEAM_ALIASES, NATIONAL_TEAM_COLORS } from './nationalTeams';
import { findFullNames, findTeams, namesDraw, type TeamSide } from './teamWords';

export { NATIONAL_TEAM_ALIASES, NATIONAL_TEAM_COLORS };

/** The colours that stand for the two sides of a game and for its draw. */

type Team = Partial<Pick<SportsTeam, 'name' | 'abbreviation' | 'logo' | 'color'>>;
type Game = Pick<HubGame, 'homeTeam' | 'awayTeam'>;

/** "Türkiye" and "Turkey" meet on one key. */
export function normalizePaletteKey(word: string | null | undefined): string {
  const key = (word ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replaceAll('&', 'and')
    .replace(/[^a-z0-9]/gi, '')
    .toLowerCase();
  return lookUp(NATIONAL_TEAM_ALIASES, key) ?? key;
}

/** Names come from the feed: one like "constructor" must not find what every object has. */
const lookUp = (table: Readonly<Partial<Record<string, string>>>, key: string): string | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined;

/** A national team's colour, by its name, its abbreviation or its crest's address. */
function getNationalColor({ name, abbreviation, logo }: Team): string | undefined {
  const texts = [name, abbreviation, logo, logo?.split('/').at(-1)].map((text) => text ?? '');
  // Whole texts come last: they find names that a split takes apart, as "Côte d’Ivoire".
  const words = [...texts.flatMap((text) => text.split(/[^a-z0-9]+/i)), ...texts];
  return words.map((word) => lookUp(NATIONAL_TEAM_COLORS, normalizePaletteKey(word))).find(Boolean);
}

/** By its nation only; the colour that the feed gives a team does not count. */
export const getSportsTeamColor = (team: Team, fallback: string): string =>
  getNationalColor(team) ?? fallback;

/** The feed's colour for a team, else its nation's. The answer is a hexadecimal colour or the fallback itself. */
export function getTeamAccentColor(team: Team, fallback: string): string {
  const own = team.color?.trim() ?? '';
  return /^#(?:[0-9a-f]{3}|[0-9a-f]{6})$/i.test(own) ? own : getSportsTeamColor(team, fallback);
}

/** Any #RGB, #RRGGBB, rgb() or rgba() at another opacity. What else there is comes back as it is. */
export function toRgba(color: string, alpha: number): string {
  const text = color.trim();
  const digits = /^#(?:([0-9a-f]{3})|([0-9a-f]{6}))$/i.exec(text);
  if (digits) {
    const pairs = digits[1] ? [...digits[1]].map((digit) => digit + digit) : digits[2]?.match(/../g);
    return `rgba(${pairs?.map((pair) => Number.parseInt(pair, 16)).join(', ')}, ${alpha})`;
  }
  const inner = /^rgba?\((.*)\)$/i.exec(text)?.[1];
  if (inner === undefined) return color;
  const parts = inner.split(',').map((part) => part.trim());
  return `rgba(${[0, 1, 2].map((index) => parts[index] || '255').join(', ')}, ${alpha})`;
}

export type GamePalette = ReturnType<typeof getGamePalette>;

interface GamePaletteColors {
  primaryColor: string;
  downColor: string;
  secondaryTextColor: string;
}

/** All tints of a game's view. The second and third argument are free for what a caller passes along. */
export function getGamePalette(game: Game, _first: unknown, _second: unknown, colors: GamePaletteColors) {
  const homeColor = getSportsTeamColor(game.homeTeam, colors.primaryColor);
  const awayColor = getSportsTeamColor(game.awayTeam, colors.downColor);
  return {
    homeColor,
    awayColor,
    drawColor: colors.secondaryTextColor,
    heroLeftAura: toRgba(homeColor, 0.34),
    heroLeftAuraSoft: toRgba(homeColor, 0.12),
    heroRightAura: toRgba(awayColor, 0.34),
    heroRightAuraSoft: toRgba(awayColor, 0.12),
    heroShadowStrong: 'rgba(0, 0, 0, 0.96)',
    heroShadowSoft: 'rgba(0, 0, 0, 0.72)',
    homeGlow: toRgba(homeColor, 0.24),
    homeGlowSoft: toRgba(homeColor, 0.12),
    homeGlowEdge: toRgba(homeColor, 0.04),
    awayGlow: toRgba(awayColor, 0.2),
    awayGlowSoft: toRgba(awayColor, 0.1),
    awayGlowEdge: toRgba(awayColor, 0.04),
    homeBadgeBackground: toRgba(homeColor, 0.12),
    awayBadgeBackground: toRgba(awayColor, 0.12),
    homeBadgeBorder: toRgba(homeColor, 0.26),
    awayBadgeBorder: toRgba(awayColor, 0.26),
    homeLabelColor: toRgba(homeColor, 0.88),
    awayLabelColor: toRgba(awayColor, 0.88),
  };
}

/** What a market about one result of a game is called: a team, or the draw. */
export function getMoneylineOutcomeLabel(
  game: Game,
  { question, outcomes }: Partial<Pick<SportsMarket, 'question' | 'outcomes'>>,
  drawLabel: string,
): string {
  if (namesDraw(question)) return drawLabel;
  // "Will Chelsea beat Arsenal?" names both.
  const side = findWinnerAskedFor(question ?? '', game) ?? findFullNames(question, game)[0];
  const team = side && game[`${side}Team`].name;
  return team || outcomes?.[0] || question || drawLabel;
}

/** The colour of the side that an outcome is named after. */
export function getOutcomeColorForLabel(
  label: string,
  game: Game,
  palette: Pick<GamePalette, 'homeColor' | 'awayColor' | 'drawColor'>,
  fallback: string,
): string {
  if (namesDraw(label)) return palette.drawColor;
  const [side = findInsideWords(label, game)] = findTeams(label, game);
  return side ? palette[`${side}Color`] : fallback;
}

/** Some labels run a name together with other letters. A colour may go by that; what is bought never does. */
function findInsideWords(label: string, game: Game): TeamSide | undefined {
  const words = normalizeWords(label);
  return (['home', 'away'] as const).find((side) => {
    const { name, abbreviation } = game[`${side}Team`];
    return [name, abbreviation]
      .map(normalizeWords)
      .some((text) => text && text !== words && words.includes(text));
  });
}
