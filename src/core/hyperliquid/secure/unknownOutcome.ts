import { isRecord } from '@/core/records';
import { provesNothingMoved } from '@/core/refusals';
import { translate } from '@/core/translate';
import { classifyHyperliquidError, getHandledErrorMessage } from '../errors';
import { lockIfEnded } from './endedAgent';

export const unknownOutcomeMessage = () =>
  translate(
    'hyperliquid.unknownOutcome',
    'The answer was lost, so the outcome is unknown. Check your account before you try again.',
  );

interface HeardRefusal {
  status?: number;
  /** A refusal was heard. It may be for a copy of the action, and tells the reason once a look-up has found nothing. */
  isRefused?: boolean;
}

/** An action left the device and may have been done: nobody may sign another one on their own. */
export class HyperliquidOutcomeUnknownError extends Error {
  override name = 'HyperliquidOutcomeUnknownError';
  readonly broadcast = true;
  readonly status?: number;
  readonly isRefused: boolean;

  constructor(cause: unknown, { status, isRefused = false }: HeardRefusal = {}) {
    super(isRefused ? getHandledErrorMessage(cause) : unknownOutcomeMessage(), { cause });
    this.status = status;
    this.isRefused = isRefused;
  }
}

/** By then the exchange tells what it has done. */
export const TOLD_WITHIN_MS = 3000;

/** Waits for an action of an exchange client. Only of single orders, a refusal is the last word. */
export async function awaitVerdict<Answer>(action: Promise<Answer>): Promise<Answer> {
  try {
    const answer = await action;
    // The library lets through whatever is not a refusal.
    if (isRecord(answer) && answer.status === 'ok') return answer;
    throw new HyperliquidOutcomeUnknownError(new Error('The answer holds no verdict'));
  } catch (error) {
    const ended = lockIfEnded(error);
    if (ended) throw ended;
    const { kind, status, response } = classifyHyperliquidError(error);
    const isWhole = kind === 'api' && isRefusedAction(response);
    if (kind !== 'transport' && kind !== 'http' && !isWhole) throw error;
    const isRefused = isWhole
      ? provesNothingMoved(error, true)
      : provesNothingMoved({ status, cause: error });
    throw new HyperliquidOutcomeUnknownError(error, { status, isRefused });
  }
}

/** The exchange has not taken the action at all. */
const isRefusedAction = (response: unknown): boolean => isRecord(response) && response.status === 'err';
