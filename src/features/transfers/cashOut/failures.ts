import { delay } from '@/core/chains/delay';
import { messageOf } from '@/core/errorMessage';
import { isRecord } from '@/core/records';
import { getBlockchainErrorMessage } from '@/core/trading/notices/blockchainErrors';
import { t } from '@/ui/language';
import { formatCashOutUsdCompact } from './cashOutFormatters';

export const notArrived = () =>
  t('cashOut.error.notArrived', 'Your USDC isn’t in your wallet yet. Try again in a moment.');

export const tooLittle = (leastUsd: number) =>
  t('cashOut.tooLittle', 'The smallest cash-out is {{amount}}.', {
    amount: formatCashOutUsdCompact(leastUsd),
  });

/** Codes of calls whose answer never came, or could not be read. What they asked for may have been done. */
const LOST: readonly unknown[] = ['NETWORK_UNAVAILABLE', 'REQUEST_ABORTED', 'INVALID_RESPONSE'];

export const isLostAnswer = (error: unknown): boolean => isRecord(error) && LOST.includes(error.code);

/** What a failure says to the person, also where a chain has put it in its own words. A lost answer says nothing. */
export function reasonOf(error: unknown): string | undefined {
  const said = isLostAnswer(error) ? undefined : messageOf(error);
  return said && getBlockchainErrorMessage(said);
}

/** The same call may be taken later: nobody has answered, or only to say that there is too much to do. */
export const mayBeTakenLater = (error: unknown): boolean => {
  const status = isRecord(error) ? Number(error.status) : 0;
  return isLostAnswer(error) || status === 429 || status >= 500;
};

const PAUSES_MS = [1000, 3000];

/** For calls that do the same however often they are made: one that may be taken later is made again. */
export async function untilAnswered<Answer>(call: () => Promise<Answer>): Promise<Answer> {
  for (const pause of PAUSES_MS) {
    try {
      return await call();
    } catch (error) {
      if (!mayBeTakenLater(error)) throw error;
    }
    await delay(pause);
  }
  return call();
}
