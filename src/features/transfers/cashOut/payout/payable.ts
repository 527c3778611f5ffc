import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { formatCashOutAmount } from '../cashOutFormatters';
import { CASH_OUT_MIN_USD } from '../cashOutModel';
import { usdcUnitsOf } from '../keptUsdc';
import { fromUsdcUnits, sendableUnits, sendingFee, toUsdcUnits } from './usdc';

/** What a cash-out pays, where some of its USDC has been used elsewhere meanwhile. Amounts in base units. */
export interface Payable {
  /** What is paid, where that is clearly less than was reviewed. */
  less?: bigint;
  /** There is too little left for this payout. */
  isGone: boolean;
  /** The USDC has only just been credited, and the chain does not show all of it yet. */
  isArriving: boolean;
}

/** Fees, and what MoonPay rounds, are no clear difference. */
const CLEARLY = 1_000_000n;
const ARRIVING_MS = 60_000;
/** For less than this nobody begins a cash-out. */
const WORTHWHILE = BigInt(CASH_OUT_MIN_USD) * 1_000_000n;

/** `held` is what the wallet has now, for one that is not paid for yet; `smallest` what MoonPay takes at least. */
export function findPayable(
  record: CashOutStatus,
  { held, smallest, now }: { held?: bigint; smallest: bigint; now: number },
): Payable {
  const { transfer, payout } = record.legs;
  const whole = BigInt(usdcUnitsOf(record) ?? 0);
  const ordered = toUsdcUnits(payout?.depositAmount ?? '');
  const isArriving =
    held !== undefined && held < whole && now - Date.parse(transfer?.creditedAt ?? '') < ARRIVING_MS;
  const left = isArriving ? undefined : held;
  const paid = ordered ?? sendableUnits(whole, left ?? whole);
  const isLess = sendableUnits(whole, whole) - paid > CLEARLY;
  const isEnough = ordered
    ? ordered + sendingFee(ordered) <= (left ?? 0n)
    : paid >= smallest && (!isLess || paid >= WORTHWHILE);
  const isGone = left !== undefined && !isEnough;
  return { less: isLess && !isGone ? paid : undefined, isGone, isArriving };
}

/** In whole USDC, cut to the cent. */
export const toShownUsdc = (units: bigint): number => Number(fromUsdcUnits(units - (units % 10_000n)));

/** "$25.00" or "25.00 USDC": what is paid out, as far as that is known without the wallet. */
export function describeAmount(record: CashOutStatus): string {
  const { less } = findPayable(record, { smallest: 0n, now: 0 });
  const { amount, source } = record.request;
  return formatCashOutAmount(less ? toShownUsdc(less) : Number(fromUsdcUnits(amount)), source);
}
