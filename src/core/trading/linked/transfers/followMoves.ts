import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { queryClient } from '@/core/query';
import type { QueryFamily } from '@/core/query/families';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import type { PredictionTransfer } from '../linkedAccountRecords';
import { dropMove, noteMove, type OpenMove, readOpenMoves } from './openMoves';
import { tellOfMove } from './tellOfMove';
import { transferRoutesOf } from './transferRoutes';
import {
  getTransferSubmissionErrorDisposition,
  isTransferPreparationExpired,
  shouldPollPredictionTransfer,
} from './transferRules';

/** "not made": the backend never had it in time, and nothing has moved. */
export type MoveOutcome = PredictionTransfer | 'not made';

type Show = (outcome: MoveOutcome) => void;

/** The open sheets, by the key of the move that they show. */
const sheets = new Map<string, Show>();

/** From now on this sheet tells the person of the move, until the returned function is called. */
export function showMove(key: string, show: Show): () => void {
  sheets.set(key, show);
  return () => {
    if (sheets.get(key) === show) sheets.delete(key);
  };
}

const CASH_FAMILIES: readonly QueryFamily[] = [
  'linked-prediction-account-balance',
  'linked-prediction-accounts-balance',
  'prediction-cash',
  'polymarket-balance',
  'polygon-balances',
  'unified-platform-balance',
];

export function refreshCash(): void {
  for (const family of CASH_FAMILIES) void queryClient.invalidateQueries({ queryKey: [family] });
  void queryClient.invalidateQueries({ queryKey: ['unified-setup', 'balance'] });
}

/** For whatever is learnt of a move. The person hears of it once: from its sheet, or by a toast when that is closed. */
export function hearOfMove(key: string, outcome: MoveOutcome): void {
  const move = readOpenMoves().find((one) => one.key === key);
  const status = outcome === 'not made' ? outcome : outcome.status;
  const isNews = move !== undefined && move.status !== status;
  if (isNews) {
    keepOutcome(move, outcome);
    refreshCash();
  }
  const show = sheets.get(key);
  if (show) show(outcome);
  else if (isNews) tellOfMove(move, status);
}

function keepOutcome(move: OpenMove, outcome: MoveOutcome): void {
  try {
    if (outcome === 'not made' || !shouldPollPredictionTransfer(outcome.status)) dropMove(move.key);
    else noteMove({ ...move, transferId: outcome.transferId, status: outcome.status });
  } catch (error) {
    // The next look hears the same once more.
    captureHandledError(error, { location: 'openMoves.note', level: 'warning', deduplicate: true });
  }
}

/** By then no submit of it is under way any more. */
const SETTLED_MS = 60_000;

/** Whether a submit can't move cash any more, but only tell what became of the one before. */
export const isMoveOver = (preparation: { expiresAt: string }): boolean =>
  isTransferPreparationExpired(preparation, serverNow() - SETTLED_MS);

async function ask(move: OpenMove): Promise<MoveOutcome | undefined> {
  const { sourceId, transferId, preparationId, signature, key } = move;
  const routes = transferRoutesOf(sourceId);
  if (transferId) {
    const transfer = await routes.read(transferId);
    return transfer.transferId === transferId ? transfer : undefined;
  }
  // Nothing leaves unless the person wants it.
  if (!isMoveOver(move)) return undefined;
  try {
    return await routes.submit({ preparationId, signature }, key);
  } catch (error) {
    if (getTransferSubmissionErrorDisposition(error) === 'expired') return 'not made';
    throw error;
  }
}

/** Asks once what became of a move. Whoever knows nothing says nothing. */
export async function lookUpMove(move: OpenMove): Promise<void> {
  const outcome = await noteOwner()
    .settle(ask(move))
    .catch(() => undefined);
  if (outcome) hearOfMove(move.key, outcome);
}

/** The same for all that are open, those of earlier runs of the app included. */
export async function lookUpMoves(): Promise<void> {
  await Promise.all(readOpenMoves().map(lookUpMove));
}
