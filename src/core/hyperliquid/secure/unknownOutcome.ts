import { isRecord } from '@/core/records';
import { provesNothingMoved } from '@/core/refusals';
import { translate } from '@/core/translate';
import { classifyHyperliquidError } from '../errors';
import { lockIfEnded } from './endedAgent';

export const unknownOutcomeMessage = () =>
  translate(
    'hyperliquid.unknownOutcome',
    'The answer was lost, so the outcome is unknown. Check your account before you try again.',
  );

/** An action left the device and no verdict came back. It may have been done: nobody may send it again on their own. */
export class HyperliquidOutcomeUnknownError extends Error {
  override name = 'HyperliquidOutcomeUnknownError';
  readonly broadcast = true;
  readonly status?: number;

  constructor(cause: unknown, status?: number) {
    super(unknownOutcomeMessage(), { cause });
    this.status = status;
  }
}

/** Waits for an action of an exchange client. A refusal stays what it is; a lost answer becomes an unknown outcome. */
export async function awaitVerdict<Answer>(action: Promise<Answer>): Promise<Answer> {
  try {
    const answer = await action;
    // The library lets through whatever is not a refusal.
    if (isRecord(answer) && answer.status === 'ok') return answer;
    throw new HyperliquidOutcomeUnknownError(new Error('The answer holds no verdict'));
  } catch (error) {
    const { kind, status, response } = classifyHyperliquidError(error);
    const isLost =
      kind === 'transport' ||
      (kind === 'http' && !provesNothingMoved({ status, cause: error })) ||
      // Of what the exchange says of one order among others, nothing answers a repetition.
      (kind === 'api' && isRefusedAction(response) && !provesNothingMoved(error, true));
    throw isLost ? new HyperliquidOutcomeUnknownError(error, status) : (lockIfEnded(error) ?? error);
  }
}

/** The exchange has not taken the action at all. */
const isRefusedAction = (response: unknown): boolean => isRecord(response) && response.status === 'err';
