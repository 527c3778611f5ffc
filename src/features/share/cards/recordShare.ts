export type RecordRange = '7d' | '30d' | 'all';

/** What a shared card tells of somebody's record. */
export interface PredictionRecordShareInput {
  range: RecordRange;
  /** In dollars. */
  realizedPnl: number;
  calls: number;
  wins: number;
  /** Wins in a row, up to the latest call. */
  currentStreak: number;
  /** One flag for each call, the oldest first: whether it was won. */
  tape: boolean[];
  topCalls: {
    title: string;
    imageUrl?: string;
    outcome?: string;
    entryPrice?: number;
    returnPct: number;
  }[];
  /** A date's text. */
  capturedAt: string;
}
