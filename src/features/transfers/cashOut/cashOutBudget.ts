import { useAuthStore } from '@/core/auth/authStore';
import { delay } from '@/core/chains/delay';
import type { CashOutAuthorization, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { serverNow } from '@/core/serverClock';
import { toBaseUnits } from '@/core/wallet/secure/enteredAmount';
import {
  compareWithBudget,
  type Draw,
  drawOnBudget,
  forgetLapsed,
  type Holding,
  isMoneyAwaited,
  leftOfBudget,
  noteArrival,
  openBudget,
} from '@/core/wallet/signing/budget';
import { CASH_OUT_BASE_USDC_ADDRESS } from './cashOutModel';

/**
 * A cash-out moves the same money on: from the exchange to the venue, from there to the wallet, and from the wallet to the
 * bank. Its budget, kept under its id, lets each step have what the step before has brought, and no more.
 */

/** Chain libraries come with the first cash-out, not with the app. */
const loadHoldings = () => import('@/core/trading/cash/ownHoldings');

const readWalletHolding = async (address: string): Promise<Holding> =>
  (await loadHoldings()).readBaseHolding(address, CASH_OUT_BASE_USDC_ADDRESS);

/** For a press below the amount of a cash-out. One that was begun on another device is confirmed by it. */
export const confirmOnScreen = ({ cashOutId, request }: CashOutStatus): void =>
  openBudget(cashOutId, BigInt(request.amount));

/** Hundredths that the bridge from the exchange may keep. */
const MOST_KEPT = 10n;
/** A node may need some seconds to show what has just come. */
const LOOKS = 5;
const PAUSE_MS = 2000;

type Asked = { [Kind in CashOutAuthorization['kind']]: Extract<CashOutAuthorization, { kind: Kind }> };

const readVenueWallet = () => useAuthStore.getState().user?.polymarketProxyAddress;

/** What a signature for cash on the exchange costs: it joins the rest on the venue. */
export async function drawFromExchange({ action }: Asked['hip4_send_asset']): Promise<Draw> {
  const wallet = readVenueWallet();
  return {
    name: `exchange ${action.time}`,
    amount: toBaseUnits(String(action.amount), 6),
    to: wallet ? await (await loadHoldings()).readVenueHolding(wallet) : undefined,
  };
}

/**
 * What a signature for cash on the venue costs, once all of it is there: it becomes USDC of the person's wallet. Whoever has
 * just pressed to go on may sign again for what was signed before, and has run out unused.
 */
export async function drawFromVenue(
  cashOutId: string,
  asked: Asked['polymarket_source_transfer'],
  { ownerAddress, isPressed }: { ownerAddress: string; isPressed: boolean },
): Promise<Draw> {
  const { wallet, nonce, deadline } = asked.typedData.message ?? {};
  const amount = BigInt(asked.exactTransfer.amount);
  const { readVenueHolding } = await loadHoldings();
  const to = await readWalletHolding(ownerAddress);
  for (let looks = 1; ; looks += 1) {
    const from = await readVenueHolding(readVenueWallet() ?? String(wallet));
    noteArrival(cashOutId, from, MOST_KEPT);
    if (isPressed) forgetLapsed(cashOutId, from, surelyPast());
    const isEnough = amount <= (leftOfBudget(cashOutId) ?? 0n);
    if (isEnough || looks === LOOKS || !isMoneyAwaited(cashOutId, from.place)) {
      return { name: `venue ${nonce}`, amount, from, to, lapsesAt: Number(deadline) * 1000 };
    }
    await delay(PAUSE_MS);
  }
}

/** Neither a phone whose clock is ahead nor a backend that says so ends a signature any sooner. */
const surelyPast = (): number => Math.min(serverNow(), Date.now()) - 60_000;

/** Looks whether the USDC has come, before the person can use any of it elsewhere. */
export async function noteCredit(cashOutId: string, owner: string): Promise<void> {
  if (isMoneyAwaited(cashOutId)) noteArrival(cashOutId, await readWalletHolding(owner));
}

/**
 * Draws the payout on the budget, when none seems to be on its way. An earlier one counts all the same unless its USDC is
 * still there. "missing": the USDC for this one has not come.
 */
export async function drawPayout(
  cashOutId: string,
  amount: bigint,
  owner: string,
): Promise<'drawn' | 'missing' | 'too-much'> {
  const from = await readWalletHolding(owner);
  noteArrival(cashOutId, from);
  forgetLapsed(cashOutId, from, 0);
  const draw = { name: `payout from ${from.held}`, amount, from, lapsesAt: 0 };
  if (compareWithBudget(cashOutId, draw)) return isMoneyAwaited(cashOutId) ? 'missing' : 'too-much';
  drawOnBudget(cashOutId, draw);
  return 'drawn';
}
