import type { PredictionPosition } from '../snapshot/predictionPosition';

/** The sales of other features. The shell hands them in at the start; until then no control leads there. */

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

let openComboSale: ((sale: ComboSale) => void) | undefined;
let openHip4Sale: ((sale: Hip4Sale) => void) | undefined;

export function provideComboSale(open: typeof openComboSale): void {
  openComboSale = open;
}

export function provideHip4Sale(open: typeof openHip4Sale): void {
  openHip4Sale = open;
}

/** What is missing here can't be done yet. */
export const getLaterActions = () => ({ openComboSale, openHip4Sale });
