import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { serverNow } from '@/core/serverClock';
import { findPayable, type Payable } from './payout/payable';
import { toUsdcUnits } from './payout/usdc';
import { useWalletUsdc } from './payout/useWalletUsdc';

export interface PayableView {
  /** What the cash-out on the screen pays. */
  payable?: Payable;
  compare(record: CashOutStatus, held: bigint): Payable;
  lookAgain(): Promise<void>;
}

/** Watches whether the USDC of a cash-out that is not paid for yet is still there. */
export function usePayable(
  record: CashOutStatus | undefined,
  { ownerAddress, smallestUsd, isUnsent }: { ownerAddress: string; smallestUsd: number; isUnsent: boolean },
): PayableView {
  const isWaiting = record?.stage === 'choose_payout' || (record?.stage === 'finish_sending' && isUnsent);
  const { data, refetch } = useWalletUsdc(ownerAddress, isWaiting);
  const smallest = toUsdcUnits(String(smallestUsd)) ?? 0n;
  const held = isWaiting && data ? BigInt(data.units) : undefined;
  return {
    payable: record && findPayable(record, { held, smallest, now: data?.readAt ?? 0 }),
    compare: (one, heldNow) => findPayable(one, { held: heldNow, smallest, now: serverNow() }),
    lookAgain: async () => void (await refetch()),
  };
}
