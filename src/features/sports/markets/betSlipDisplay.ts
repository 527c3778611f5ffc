import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { findTeams, namesDraw } from '@/core/sports/teamWords';
import { containsWords, normalizeWords } from '@/core/words';
import { type SportsSide, toOutcomeIndex } from './outcomeTokens';

/** What the bet slip says of a selection. */
export interface SportsBetSlipDisplayContext {
  /** The market's title line. */
  marketLabel: string;
  selectedOutcomeLabel: string;
  /** The main line; the outcome unless somebody knows better. */
  primaryLabel: string;
  /** The crest of the team that the main line names. */
  imageUri: string | null;
}

const NUMBER = '([+-]?\\d+(?:\\.\\d+)?)';
const LINES = [
  new RegExp(`o/u\\s*${NUMBER}`, 'i'),
  new RegExp(`\\(\\s*${NUMBER}\\s*\\)`),
  new RegExp(`${NUMBER}(?!.*\\d)`, 's'),
];

/** The line of a spread or a total: the market's own, else the one that its question writes. */
export function getSportsBetSlipMarketLine({
  line,
  question,
}: Pick<SportsMarket, 'line' | 'question'>): number | null {
  if (Number.isFinite(line)) return line as number;
  for (const pattern of LINES) {
    const written = pattern.exec(question ?? '')?.[1];
    if (written !== undefined) return Number.isFinite(Number(written)) ? Number(written) : null;
  }
  return null;
}

/** Whole numbers stay bare, others get one decimal. A quarter goes away from zero: 2.25 reads 2.3. */
export function formatLine(line: number): string {
  if (Number.isInteger(line)) return String(line);
  const tenths = Math.round(Number((Math.abs(line) * 10).toFixed(6)));
  return `${line < 0 ? '-' : ''}${(tenths / 10).toFixed(1)}`;
}

/** "Lakers -3.5", "Over 220.5"; any other market's outcome stands alone. */
export function getSportsBetSlipOutcomeDisplayLabel(
  market: SportsMarket,
  side: SportsSide,
  fallbackLabel?: string,
): string {
  const own = market.outcomes[toOutcomeIndex(side)] || (side === 'YES' ? 'Yes' : 'No');
  const label = fallbackLabel && /^(yes|no)$/.test(normalizeWords(own)) ? fallbackLabel : own;
  const line = getSportsBetSlipMarketLine(market);
  if (line === null) return label;

  const type = normalizeWords(market.sportsMarketType);
  const question = normalizeWords(market.question);
  // Tennis calls it "Set Handicap".
  if (/spread|handicap/.test(type) || /^spread|\bhandicap\b/.test(question)) {
    const value = side === 'YES' ? line : -line;
    return `${label} ${value > 0 ? '+' : ''}${formatLine(value)}`;
  }
  const isTotal =
    type.includes('total') || containsWords(question, 'o u') || containsWords(question, 'over under');
  return isTotal ? `${label} ${formatLine(Math.abs(line))}` : label;
}

/** The crest of the team that a label names. */
export function getSportsBetSlipOutcomeImageUri(label: string, game: HubGame): string | null {
  if (namesDraw(label)) return null;
  const [side] = findTeams(label, game);
  if (!side) return null;
  return (side === 'home' ? game.homeTeam : game.awayTeam).logo || null;
}

export function buildSportsBetSlipDisplayContext({
  market,
  game,
  side,
  marketLabel,
  selectedOutcomeLabel = getSportsBetSlipOutcomeDisplayLabel(market, side),
  primaryLabel = selectedOutcomeLabel,
}: {
  market: SportsMarket;
  game: HubGame;
  side: SportsSide;
  marketLabel: string;
  selectedOutcomeLabel?: string;
  primaryLabel?: string;
}): SportsBetSlipDisplayContext {
  const imageUri = getSportsBetSlipOutcomeImageUri(primaryLabel, game);
  return { marketLabel, selectedOutcomeLabel, primaryLabel, imageUri };
}
