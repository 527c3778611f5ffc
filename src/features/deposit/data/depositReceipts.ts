import type { DepositIntent } from '@/core/sdk/funding/depositIntent';

export const DEPOSIT_ACTIVITY_POLL_MS = 15_000;

/** How many are named where there is more to see. All of them are in the list of deposits. */
export const MOST_RECENT_DEPOSITS = 3;

/** A deposit in any other status is still on its way. */
export const TERMINAL_DEPOSIT_STATUSES: ReadonlySet<string> = new Set(['completed', 'failed']);

export function hasPendingDeposit(records: readonly { status?: string }[] | undefined): boolean {
  return records?.some(({ status = '' }) => !TERMINAL_DEPOSIT_STATUSES.has(status)) ?? false;
}

/** Milliseconds, or false when there is nothing to wait for. */
export function depositActivityRefetchInterval(
  isAppActive: boolean,
  records: readonly { status?: string }[] | undefined,
): number | false {
  return isAppActive && hasPendingDeposit(records) && DEPOSIT_ACTIVITY_POLL_MS;
}

/** When the deposit was made, in milliseconds; not a number when its date is damaged. */
export const receiptTime = ({
  childRefs,
  createdAt,
}: Pick<DepositIntent, 'childRefs' | 'createdAt'>): number =>
  childRefs?.bridge?.createdTimeMs ?? Date.parse(createdAt);

const MINUTE_MS = 60_000;

/** Nothing takes longer when all goes well. Bitcoin's blocks take an hour, other networks some minutes. */
const longestWayMs = ({ originAddressFamily }: DepositIntent): number =>
  (originAddressFamily === 'btc' ? 120 : 30) * MINUTE_MS;

/** Nothing more will happen to it by itself. */
export const needsSupport = (deposit: DepositIntent, now: number): boolean =>
  deposit.status === 'failed' ||
  (deposit.status !== 'completed' && now - receiptTime(deposit) > longestWayMs(deposit));

/** The list with the newer copies in it, newest deposit first. */
export function mergeReceipts(
  known: readonly DepositIntent[],
  received: readonly DepositIntent[],
): DepositIntent[] {
  const byId = new Map([...known, ...received].map((receipt) => [receipt.id, receipt]));
  return [...byId.values()].sort((a, b) => receiptTime(b) - receiptTime(a));
}
