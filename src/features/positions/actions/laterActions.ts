import type { PredictionRecordShareInput } from '@/features/portfolio/performance/recordShare';
import type { PredictionPosition } from '../snapshot/predictionPosition';

/**
 * What other parts of the app do with a position once they are here. The shell hands each of them in at the start;
 * until then no control leads there.
 */

/** Where the link on a shared card leads. */
export type PositionShareRoute =
  { type: 'prediction'; slug: string } | { type: 'hip4'; eventId: string; outcomeId?: number };

/** What a card tells of one position. Money is in dollars. */
export interface PositionShareCard {
  question: string;
  outcome: string;
  icon?: string;
  shares: number;
  avgPrice: number;
  invested: number;
  value: number;
  pnl: number;
  pnlPercent: number;
  isResolved: boolean;
  /** Only of a resolved one. */
  isWin?: boolean;
  tokenId?: string;
  sportsGameId?: string;
  eventSlug?: string;
  slug?: string;
  route?: PositionShareRoute;
}

/** All figures are texts, ready to be drawn. */
export interface ComboShareCard {
  title: string;
  legs: {
    label?: string;
    side?: string;
    price?: string;
    eventLabel?: string;
    outcomeLabel?: string;
    meta?: string;
    iconUrl?: string;
  }[];
  stake?: string;
  estimatedReturn?: string;
  estimatedReturnLabel: string;
  payoffLabel?: string;
  odds?: string;
}

/** What a card tells of one purchase or sale. */
export interface TradeShareCard {
  title: string;
  outcome?: string;
  side?: 'BUY' | 'SELL';
  price?: number;
  size?: number;
  value?: number;
  timestamp?: number;
  /** "Jan 5". */
  timestampLabel?: string;
  tokenId?: string;
  icon?: string;
  slug?: string;
  eventSlug?: string;
  category?: string;
  sport?: string;
  sportSlug?: string;
  league?: string;
  leagueId?: string | number;
  marketType?: string;
  eventType?: string;
  transactionHash?: string;
  platformLabel?: string;
  route?: PositionShareRoute;
  shareId?: string;
  campaign: string;
}

/** Whose card it is. */
export interface CardOwner {
  username?: string;
  avatarUrl?: string;
}

export interface ShareCards {
  sharePosition(card: PositionShareCard, owner: CardOwner): void;
  shareCombo(card: ComboShareCard, owner: CardOwner): void;
  shareTrade(card: TradeShareCard, owner: CardOwner): void;
  shareRecord(record: PredictionRecordShareInput, owner: CardOwner): void;
}

export interface ComboSale {
  question: string;
  icon?: string;
  comboPositionId: string;
  legPositionIds: readonly string[];
  /** Decimal text. */
  sharesBalance: string;
  shares: number;
  estimatedValue: number;
  entryCost: number;
  potentialPayout?: number;
  avgPrice?: number;
  comboSide: 'YES' | 'NO';
}

export interface Hip4Sale {
  eventTitle: string;
  outcomeId: number;
  side: 'YES' | 'NO';
  action: 'sell';
  quoteAsset: string;
  yesPrice: number;
  noPrice: number;
  sideNames: NonNullable<PredictionPosition['hip4SideNames']>;
  yesCoin: string;
  noCoin: string;
}

let shareCards: ShareCards | undefined;
let openComboSale: ((sale: ComboSale) => void) | undefined;
let openHip4Sale: ((sale: Hip4Sale) => void) | undefined;

export function provideShareCards(cards: ShareCards | undefined): void {
  shareCards = cards;
}

export function provideComboSale(open: typeof openComboSale): void {
  openComboSale = open;
}

export function provideHip4Sale(open: typeof openHip4Sale): void {
  openHip4Sale = open;
}

/** What is missing here can't be done yet. */
export const getLaterActions = () => ({ shareCards, openComboSale, openHip4Sale });
