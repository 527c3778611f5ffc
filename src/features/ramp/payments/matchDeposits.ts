import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { toServerTime } from '@/core/serverClock';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { receiptTime } from '@/features/deposit/data/depositReceipts';
import { type OpenPayment, paysForCash } from './openPayments';

/** No fee and no price changes what was promised by more than this part of it. */
const MOST_OFF = 0.25;

interface Arrival {
  payment: OpenPayment;
  deposit: DepositIntent;
}

/**
 * Which deposit each payment has become. One deposit is one payment at most, the one that it fits best: somebody may pay
 * twice in a row, and others may pay into the same address.
 */
export function matchDeposits(
  payments: readonly OpenPayment[],
  deposits: readonly DepositIntent[],
): Arrival[] {
  const taken = new Set(payments.map(({ arrivedAs }) => arrivedAs));
  const free = deposits.filter(({ id }) => !taken.has(id));
  const pairs = payments
    .filter(isWaiting)
    .flatMap((payment) => free.map((deposit) => ({ payment, deposit, off: howFarOff(payment, deposit) })))
    .filter(({ payment, deposit, off }) => off <= MOST_OFF && canBe(payment, deposit))
    .sort((a, b) => a.off - b.off || a.payment.openedAt - b.payment.openedAt);
  const arrivals: Arrival[] = [];
  for (const { payment, deposit } of pairs) {
    const isMatched = arrivals.some((one) => one.payment === payment || one.deposit === deposit);
    if (!isMatched) arrivals.push({ payment, deposit });
  }
  return arrivals;
}

/** There is an order, and nothing has come of it yet. */
const isWaiting = (payment: OpenPayment): boolean =>
  paysForCash(payment) &&
  payment.arrivedAs === undefined &&
  (payment.end ? payment.end.status === 'completed' : payment.followedAs !== undefined);

const canBe = ({ walletAddress, openedAt }: OpenPayment, deposit: DepositIntent): boolean =>
  receiptTime(deposit) >= toServerTime(openedAt) &&
  (walletAddress === undefined ||
    walletAddress === deposit.depositAddress ||
    sameEvmAddress(walletAddress, deposit.depositAddress));

/** In parts of what was promised. Where nobody knows either amount, it may be any. */
function howFarOff(
  { details }: OpenPayment,
  { amount, amountFormatted, originDecimals }: DepositIntent,
): number {
  const { amount: quoted, fiatAmount, fiatCurrency } = details;
  // Not every checkout says what arrives. Cash is bought as dollars.
  const promised = Number(quoted) || (fiatCurrency === 'USD' ? fiatAmount : 0);
  const received = Number(amountFormatted) || Number(amount) / 10 ** originDecimals;
  return promised && received ? Math.abs(received - promised) / promised : MOST_OFF;
}
