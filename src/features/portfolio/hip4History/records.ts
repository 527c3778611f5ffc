import type {
  NormalizedHip4Fill,
  NormalizedHip4HistoricalOrder,
  NormalizedHip4OpenOrder,
} from '@/core/hyperliquid/orders/hip4Activity';
import type { Hip4Event } from '@/features/hip4/catalog/hip4Event';

/** What people call the outcome that the exchange knows by a number only. */
export interface Hip4ActivityDisplay {
  /** "question-12" or "outcome-34". */
  eventId: string;
  eventTitle: string;
  marketTitle: string;
  sideLabel: string;
  outcomeId: number;
  eventType: Hip4Event['type'];
  endDate: string | null;
  /** The outcomes that are decided, whoever won. */
  settledOutcomeIds: number[];
  /** It has left the catalogue. */
  isArchived: boolean;
  deployer?: string;
  /** The share of the payout that goes to YES, from 0 to 1. Absent until it is known. */
  settleFraction?: number;
  settlementDetails?: string;
  questionState?: 'active' | 'settled';
}

export interface Hip4ActivityResult {
  label: string;
  tone: 'won' | 'lost' | 'live' | 'expired' | 'unknown';
}

interface Enriched {
  display: Hip4ActivityDisplay;
  result: Hip4ActivityResult;
}

export type Hip4OpenOrder = NormalizedHip4OpenOrder & Enriched;
export type Hip4UserFill = NormalizedHip4Fill & Enriched;
export type Hip4HistoricalOrder = NormalizedHip4HistoricalOrder & Enriched;

/** One line of an account's latest outcome trading. */
export type Hip4RecentActivityItem = { id: string; timestamp: number | null } & (
  | { type: 'orders'; openOrder: Hip4OpenOrder }
  | { type: 'fills'; fill: Hip4UserFill }
  | { type: 'orders'; order: Hip4HistoricalOrder }
);
