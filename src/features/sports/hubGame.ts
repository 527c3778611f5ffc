/** A game as the sports backend sends it. Fields that the app does not read stay on the record. */
export interface HubGame {
  gameId: string;
  /** A second id, by which live scores may name the game. */
  slug?: string;
  /** A short key such as "nba" or "epl", in any letter case. */
  league: string;
  leagueIcon?: string | null;
  /** When it starts, as ISO text. */
  gameTime: string;
  homeTeam: SportsTeam;
  awayTeam: SportsTeam;
  /** It is being played. */
  live: boolean;
  /** The feed's own code ("q2", "HT", "Final"); a live score adds the clock: "q2 - 5:32". */
  period?: string;
  timeRemaining?: string;
  score: SportsGameScore | null;
  esports?: EsportsSeries;
  volume?: number;
  comboPickCount?: number;
  markets: readonly SportsMarket[];
  marketsByType: Readonly<Partial<Record<string, readonly SportsMarket[]>>>;
  image?: string;
  eventWeek?: number | string;
  tournament?: { seriesTitle?: string };
  /** When the device kept this copy. Only on games that were read back from it. */
  __sportsSavedAt?: number;
}

/** A side of a game; in tennis a player. */
export interface SportsTeam {
  id: string | number;
  name: string;
  abbreviation?: string;
  logo?: string;
  color?: string;
  /** The season's wins and losses. */
  record?: string;
}

export interface SportsGameScore {
  /** Points, goals, or sets won. */
  home: number;
  away: number;
  kind?: string;
  sets?: readonly SportsSetScore[];
  /** The feed's own text, for tennis without sets. */
  raw?: string;
}

export interface SportsSetScore {
  home: number;
  away: number;
  homeTiebreak?: number;
  awayTiebreak?: number;
}

export interface EsportsSeries {
  bestOf?: number;
  currentGame?: number | null;
  gameTitle?: string;
  tournament?: string;
}

/** One question about a game, answered by yes or no. */
export interface SportsMarket {
  id: string;
  conditionId: string;
  question: string;
  outcomes: readonly string[];
  /** 0 to 1, in the order of `outcomes`. */
  outcomePrices: readonly number[];
  /** Yes, then no. With fewer than two the market cannot be traded. */
  clobTokenIds: readonly string[];
  negRisk: boolean;
  /** The top of the book of yes. Where either is present, prices come from the book. */
  bestBid?: number | null;
  bestAsk?: number | null;
  lastTradePrice?: number;
  /** "moneyline", "spreads", "totals" and so on. */
  sportsMarketType?: string;
  line?: number;
  groupItemTitle?: string;
  oneDayPriceChange?: number;
  slug?: string;
  gameId?: string;
  active: boolean;
  closed?: boolean;
  archived?: boolean;
  acceptingOrders?: boolean;
  image?: string;
  icon?: string;
  volume?: number;
  esports?: {
    scope: { kind: string; number?: number | null };
    family: string;
    line?: number | null;
    unit?: string;
  };
  comboEligibility?: {
    state: 'eligible' | 'ineligible' | 'unknown';
    comboPositionIds?: readonly string[];
    catalogStatus?: 'fresh' | 'stale' | 'warming' | 'unavailable';
    revision?: string;
    checkedAt?: string;
  };
}
