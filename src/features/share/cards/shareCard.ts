import type { PricePoint } from '@/core/markets/priceHistory';
import type { SportsTeam } from '@/core/sports/hubGame';
import type { ShareRoute } from '@/frame/routes/shareRoutes';
import type { ShareCardBackground } from './backgrounds';
import type { RecordRange } from './recordShare';

/**
 * A picture that somebody sends from the app, as data: what is drawn, what the message says, where the link leads, and
 * which values are the sender's own business. Texts are ready to be drawn, and always English.
 */
export interface ShareCardModel extends ShareCardSource {
  kind: ShareCardKind;
  template?: ShareCardTemplate;
  productLabel?: string;
  /** Opens the message too, where there is no `messageTitle`. */
  headline?: string;
  title?: string;
  subtitle?: string;
  imageUrl?: string;
  /** Without a picture, nothing stands in its place. */
  hideAssetFallback?: boolean;
  /** Stands in the place of a missing picture. */
  iconText?: string;
  backgroundImage?: ShareCardBackground;
  statusLabel?: string;
  hero: ShareCardFigure;
  /** From the entry price to the current one. */
  movement?: { from: string; to: string };
  primaryPill?: string;
  secondaryPill?: string;
  /** Of both pills. */
  secondaryPillPrivate?: boolean;
  metrics?: ShareCardMetric[];
  legs?: readonly ShareCardLeg[];
  comboSummary?: ShareCardComboSummary;
  event?: ShareCardEvent;
  upOrDown?: ShareCardUpOrDown;
  marketSignal?: ShareCardMarketSignal;
  record?: ShareCardRecord;
  sportsGameId?: string;
  /** Finds the game of a market. */
  predictionEventId?: string;
  sports?: ShareCardSports;
  hideShareProof?: boolean;
  /** Of the switch that hides what is private. */
  privacyToggleLabel?: string;
  messageTitle?: string;
  messageBody?: string;
  /** With or without their "#". */
  hashtags?: readonly string[];
  ctaLabel?: string;
}

/** Whose card it is and where it leads: whoever makes a card can set these over its factory. */
export interface ShareCardSource {
  /** The sender's; on a trade from the feed its author's. */
  username?: string;
  avatarUrl?: string;
  referralCode?: string;
  route?: ShareRoute;
  /** A ready link, for a card without a route. */
  shareUrl?: string;
  shareId?: string;
  campaign?: string;
}

export type ShareCardOptions = {
  [Field in keyof ShareCardSource]?: ShareCardSource[Field] | null;
};

export type ShareCardKind =
  | 'prediction-position'
  | 'prediction-trade'
  | 'combo-slip'
  | 'social-trade'
  | 'social-profile'
  | 'market-signal'
  | 'prediction-record';

type ShareCardTemplate =
  'prediction-pick' | 'trade-receipt' | 'combo-slip' | 'profile-flex' | 'market-signal' | 'prediction-record';

export type ShareCardTone = 'up' | 'down' | 'neutral';

/** Private are amounts of money and numbers of shares; prices, percentages and outcomes never are. */
export interface ShareCardMetric {
  label: string;
  value: string;
  private?: boolean;
}

export interface ShareCardFigure extends ShareCardMetric {
  tone: ShareCardTone;
}

export interface ShareCardLeg {
  label?: string;
  side?: string;
  price?: string;
  eventLabel?: string;
  outcomeLabel?: string;
  meta?: string;
  iconUrl?: string;
}

export interface ShareCardComboSummary {
  stake?: string;
  payout?: string;
  payoutLabel: string;
  payoffLabel?: string;
  odds?: string;
}

/** A position or a trade, on the poster of its market. */
export interface ShareCardEvent {
  /** The time is in seconds. */
  entry?: { price: number; timestamp?: number };
  outcome: string;
  /** Whose prices are charted. */
  tokenId?: string;
  /** ISO text. */
  capturedAt: string;
  /** The outcome's probability now, where it is known. */
  chance?: number;
  result: ShareCardFigure;
  returnLabel?: string;
  status: 'Open' | 'Closed' | 'Bought' | 'Sold' | 'Traded';
  metrics: ShareCardMetric[];
  /** Loaded when the card is shown. */
  history?: readonly PricePoint[];
}

/** A pick in a round on an asset's price. */
export interface ShareCardUpOrDown {
  asset: string;
  direction: 'Up' | 'Down';
  roundLabel: string;
  slug?: string;
  entryPrice?: number;
  metrics?: ShareCardMetric[];
  /** Loaded when the card is shown. */
  round?: ShareCardRound;
}

export interface ShareCardRound {
  startTimeMs: number;
  endTimeMs: number;
  /** Missing before the round begins. */
  targetPrice?: number;
  /** Times in milliseconds, and the asset's price. */
  points: readonly { t: number; p: number }[];
  /** Only of a settled round, as is the final price. */
  outcome?: 'Up' | 'Down';
  finalPrice?: number;
  sourceLabel: string;
}

/** What the crowd thinks of a market. */
export interface ShareCardMarketSignal {
  status: 'live' | 'closed' | 'pending' | 'resolved';
  statusLabel: string;
  eyebrow: string;
  presentation: 'binary' | 'multi';
  /** The likeliest first. */
  outcomes: ShareCardOutcome[];
  totalOutcomes: number;
  leadTokenId?: string;
  winner?: string;
  resolvedLabel?: string;
  /** The sender's own pick. */
  stance?: { outcome: string; entryPrice: number };
  /** Of the leading outcome; loaded when the card is shown. */
  history?: readonly PricePoint[];
}

export interface ShareCardOutcome {
  label: string;
  probability: number;
  tokenId?: string;
}

/** How somebody's predictions went over a period. */
export interface ShareCardRecord {
  range: RecordRange;
  periodLabel: string;
  /** ISO text. */
  capturedAt: string;
  calls: number;
  won: number;
  currentStreak: number;
  /** In dollars. The sender's own business. */
  realizedPnl: number;
  /** Whether each call was won, the oldest first. */
  tape: boolean[];
  /** The best first. */
  topCalls: ShareCardTopCall[];
}

export interface ShareCardTopCall {
  title: string;
  imageUrl?: string;
  outcome?: string;
  entryPrice?: number;
  returnPct: number;
}

export interface ShareCardSports {
  gameId: string;
  league: string;
  leagueIcon?: string;
  gameTime: string;
  sportType?: 'american-football' | 'soccer';
  homeTeam: SportsTeam;
  awayTeam: SportsTeam;
}
