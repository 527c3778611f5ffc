import type { PartUnit } from './worldModel.ts';

export interface Team {
  name: string;
  abbreviation: string;
  color: string;
  /** From 0.8 (weak) to 1.2 (strong). */
  strength: number;
}

export interface League {
  id: string;
  name: string;
  sport: string;
  motif: string;
  scoring: 'points' | 'sets' | 'maps';
  /** What a match is played in, and what is counted within each. */
  parts?: { name: 'Set' | 'Game' | 'Map'; unit: PartUnit };
  /** What an average side scores. */
  usualPoints: number;
  minutes: number;
  /** Hours of the UTC day at which games begin. */
  hours: readonly number[];
  /** The first pair of the day meets once more: two games with one title. */
  rematchHour?: number;
  teams: readonly Team[];
  /** Whose name its feed puts first, in titles and among outcomes. The home team's unless it says so. */
  order?: 'away-first';
  /** Its markets call "Denver Foxes" just "Foxes". */
  hasNicknames?: true;
  /** It has a game every third day, and few bets. */
  isSmall?: true;
}
