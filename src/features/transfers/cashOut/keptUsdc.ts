import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { useAuth } from '@/core/auth/AuthProvider';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { APP_CHAIN } from '@/core/sdk/chains';
import { serverNow } from '@/core/serverClock';
import { type CashOutAttempt, cashOutIsOpen, useCashOutAttemptStore } from './attemptStore';
import { CASH_OUT_BASE_USDC_ADDRESS, CASH_OUT_SOURCE } from './cashOutModel';

/** Until it goes to MoonPay, the USDC of a cash-out lies in the person's wallet, and nothing else may offer to use it. */

/** What there is to sell, in base units: no more than was asked for. Nothing while it is not in the wallet yet. */
export function usdcUnitsOf({ request: { source, amount }, legs }: CashOutStatus): string | undefined {
  const credited = source === CASH_OUT_SOURCE.USDC ? amount : legs.transfer?.creditedUsdc;
  return credited && BigInt(credited) > BigInt(amount) ? amount : credited;
}

/** Indexers go on showing for a few seconds what has left. */
const STILL_SHOWN_MS = 30_000;

export function keptUsdcOf(record: CashOutStatus | undefined, now = serverNow()): bigint {
  if (!record) return 0n;
  const { stage, updatedAt } = record;
  const isWaiting = stage === 'choose_payout' || stage === 'finish_sending';
  const hasJustLeft = stage === 'sent' && now - Date.parse(updatedAt) < STILL_SHOWN_MS;
  return isWaiting || hasJustLeft ? BigInt(usdcUnitsOf(record) ?? 0) : 0n;
}

/** What is read of the cash-out that the app remembers for the person. */
export const useOwnAttempt = <Value>(read: (attempt: CashOutAttempt | undefined) => Value): Value => {
  const account = String(useAuth().user?.id ?? '');
  return useCashOutAttemptStore(({ attempts }) => read(attempts[account]));
};

/** In base units. */
export const useKeptUsdc = (): bigint => useOwnAttempt((attempt) => keptUsdcOf(attempt?.record));

type TokenPlace = Pick<PortfolioToken, 'chainID' | 'address'>;

const isCashOutUsdc = ({ chainID, address }: TokenPlace): boolean =>
  chainID === APP_CHAIN.BASE && address.toLowerCase() === CASH_OUT_BASE_USDC_ADDRESS.toLowerCase();

/** How much of this token the cash-out needs, in base units. */
export const readKept = (token: TokenPlace): bigint =>
  isCashOutUsdc(token)
    ? keptUsdcOf(useCashOutAttemptStore.getState().attempts[getCurrentUserId() ?? '']?.record)
    : 0n;

export function useKept(token: TokenPlace | null): bigint {
  const kept = useKeptUsdc();
  return token && isCashOutUsdc(token) ? kept : 0n;
}

/** After a start, until the backend has said how the person's cash-out stands. */
export const useIsCashOutUnheard = (): boolean =>
  useOwnAttempt(
    (attempt) => cashOutIsOpen(attempt) && attempt?.record === undefined && attempt?.legacy !== true,
  );
