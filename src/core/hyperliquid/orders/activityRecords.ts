import * as v from 'valibot';
import { maybe } from '@/core/schemas';
import { Hip4EventType } from '../catalog/metadataStore';
import type {
  NormalizedHip4Fill,
  NormalizedHip4HistoricalOrder,
  NormalizedHip4OpenOrder,
} from './hip4Activity';

/** What people call the outcome that the exchange knows by a number only. */
export const Hip4ActivityDisplay = v.object({
  /** "question-12" or "outcome-34". */
  eventId: v.string(),
  eventTitle: v.string(),
  marketTitle: v.string(),
  sideLabel: v.string(),
  outcomeId: v.number(),
  eventType: Hip4EventType,
  endDate: v.nullable(v.string()),
  /** The outcomes that are decided, whoever won. */
  settledOutcomeIds: v.array(v.number()),
  /** It has left the catalogue. */
  isArchived: v.boolean(),
  deployer: maybe(v.string()),
  /** The share of the payout that goes to YES, from 0 to 1. Absent until it is known. */
  settleFraction: maybe(v.number()),
  settlementDetails: maybe(v.string()),
  questionState: maybe(v.picklist(['active', 'settled'])),
});

export const Hip4ActivityResult = v.object({
  label: v.string(),
  tone: v.picklist(['won', 'lost', 'live', 'expired', 'unknown']),
});

export type Hip4ActivityDisplay = v.InferOutput<typeof Hip4ActivityDisplay>;
export type Hip4ActivityResult = v.InferOutput<typeof Hip4ActivityResult>;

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
