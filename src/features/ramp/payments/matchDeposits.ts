import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { toServerTime } from '@/core/serverClock';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { receiptTime } from '@/features/deposit/data/depositReceipts';
import { type OpenPayment, paysForCash } from './openPayments';

/** No price rises by more than this part on the way. */
const MOST_GAINED = 0.25;
/** Fees that nobody has named beforehand take no more. */
const MOST_LOST = 0.5;
/** Most providers keep to their word, more or less. */
const USUALLY_OFF = 0.1;

interface Arrival {
  payment: OpenPayment;
  deposit: DepositIntent;
  /** Another payment that was taken for this deposit, and has not gone through. */
  holder?: OpenPayment;
}

/**
 * Which deposit each payment has become. One deposit is one payment at most: somebody may pay twice in a row, and others may
 * pay into the same address. It is the payment that it fits, and of several the one that has gone through.
 */
export function matchDeposits(
  payments: readonly OpenPayment[],
  deposits: readonly DepositIntent[],
): Arrival[] {
  const waiting = payments.filter(
    (payment) => paysForCash(payment) && payment.arrivedAs === undefined && claimOf(payment) > 0,
  );
  const pairs = deposits
    .flatMap((deposit) => {
      const holder = payments.find(({ arrivedAs }) => arrivedAs === deposit.id);
      return waiting
        .filter((payment) => claimOf(payment) > (holder ? claimOf(holder) : 0) && canBe(payment, deposit))
        .map((payment) => ({ payment, deposit, holder, off: howFarOff(payment, deposit) }));
    })
    .filter(({ off }) => off <= MOST_LOST)
    .sort(
      (a, b) =>
        Number(a.off > USUALLY_OFF) - Number(b.off > USUALLY_OFF) ||
        claimOf(b.payment) - claimOf(a.payment) ||
        a.off - b.off ||
        a.payment.openedAt - b.payment.openedAt,
    );
  const arrivals: Arrival[] = [];
  for (const { payment, deposit, holder } of pairs) {
    const isMatched = arrivals.some((one) => one.payment === payment || one.deposit === deposit);
    if (!isMatched) arrivals.push({ payment, deposit, holder });
  }
  return arrivals;
}

/** 2: its order has gone through. 1: its order runs. 0: it has bought nothing, as far as its provider says. */
const claimOf = ({ end, followedAs, isUnpaid }: OpenPayment): number =>
  end ? (end.status === 'completed' ? 2 : 0) : followedAs !== undefined && !isUnpaid ? 1 : 0;

const canBe = ({ walletAddress, openedAt }: OpenPayment, deposit: DepositIntent): boolean =>
  receiptTime(deposit) >= toServerTime(openedAt) &&
  (walletAddress === undefined ||
    walletAddress === deposit.depositAddress ||
    sameEvmAddress(walletAddress, deposit.depositAddress));

/** In parts of what was promised. A deposit whose amount nobody knows may be any payment. */
function howFarOff(
  { details }: OpenPayment,
  { amount, amountFormatted, originDecimals }: DepositIntent,
): number {
  const { amount: quoted, fiatAmount, fiatCurrency } = details;
  // Records of older versions do not always say what arrives. Cash is bought as dollars.
  const promised = Number(quoted) || (fiatCurrency === 'USD' ? fiatAmount : 0);
  const received = Number(amountFormatted) || Number(amount) / 10 ** originDecimals;
  if (!received) return MOST_LOST;
  const off = (received - promised) / promised;
  return off > MOST_GAINED ? Number.POSITIVE_INFINITY : Math.abs(off);
}
