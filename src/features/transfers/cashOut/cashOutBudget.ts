import { useAuthStore } from '@/core/auth/authStore';
import { delay } from '@/core/chains/delay';
import type { CashOutAuthorization, CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { toBaseUnits } from '@/core/wallet/secure/enteredAmount';
import {
  compareWithBudget,
  confirmAnew,
  type Draw,
  drawOnBudget,
  forgetLapsed,
  type Holding,
  isMoneyAwaited,
  leftOfBudget,
  noteArrival,
} from '@/core/wallet/signing/budget';
import { roomForCosts } from '@/core/wallet/signing/costRoom';
import { CASH_OUT_BASE_USDC_ADDRESS } from './cashOutModel';
import { readSendNonce } from './cashOutReviews';

/**
 * A cash-out moves the same money on: from the exchange to the venue, from there to the wallet, and from the wallet to the
 * bank. Its budget, kept under its id, lets each step have what the step before has brought, and no more.
 */

/** Chain libraries come with the first cash-out, not with the app. */
const loadHoldings = () => import('@/core/trading/cash/ownHoldings');

const readWalletHolding = async (address: string): Promise<Holding> =>
  (await loadHoldings()).readBaseHolding(address, CASH_OUT_BASE_USDC_ADDRESS);

/**
 * For a press below the amount of a cash-out, or below a figure that one of its steps has asked for beyond it. One that was begun
 * on another device is confirmed by it, too.
 */
export function confirmOnScreen({ cashOutId, request }: CashOutStatus, asked = 0n): void {
  const amount = BigInt(request.amount);
  confirmAnew(cashOutId, asked > amount ? asked : amount);
}

const DOLLAR = 1_000_000n;

/** A node may need some seconds to show what has just come. */
const LOOKS = 5;
const PAUSE_MS = 2000;

type Asked = { [Kind in CashOutAuthorization['kind']]: Extract<CashOutAuthorization, { kind: Kind }> };

const readVenueWallet = () => useAuthStore.getState().user?.polymarketProxyAddress;

/**
 * What a signature for cash on the exchange costs: it joins the rest on the venue. It could be used for days. The exchange counts
 * in finer steps than the budget.
 */
export async function drawFromExchange(asked: Asked['hip4_send_asset']): Promise<Draw> {
  const wallet = readVenueWallet();
  return {
    name: `exchange ${readSendNonce(asked)}`,
    amount: (toBaseUnits(String(asked.action.amount), 8) + 99n) / 100n,
    // Nobody can watch a wallet that isn't known.
    to: wallet ? await (await loadHoldings()).readVenueHolding(wallet) : { place: 'venue', held: 0n },
  };
}

/**
 * What a signature for cash on the venue costs, once all of it is there: it becomes USDC of the person's wallet. One that has run
 * out unused costs nothing any more.
 */
export async function drawFromVenue(
  cashOutId: string,
  asked: Asked['polymarket_source_transfer'],
  ownerAddress: string,
): Promise<Draw> {
  const { wallet, nonce, deadline } = asked.typedData.message ?? {};
  const amount = BigInt(asked.exactTransfer.amount);
  const { readVenueHolding } = await loadHoldings();
  const readCash = () => readVenueHolding(readVenueWallet() ?? String(wallet));
  const isEnough = () => amount <= (leftOfBudget(cashOutId) ?? 0n);
  const to = await readWalletHolding(ownerAddress);
  for (let looks = 1; ; looks += 1) {
    const from = await readCash();
    noteArrival(cashOutId, from);
    if (!isEnough()) {
      const now = await readChainTime();
      // What is still there after the end of a signature has not been used by it.
      forgetLapsed(cashOutId, await readCash(), now);
    }
    if (isEnough() || looks === LOOKS || !isMoneyAwaited(cashOutId, from.place)) {
      return { name: `venue ${nonce}`, amount, from, to, lapsesAt: Number(deadline) * 1000 };
    }
    await delay(PAUSE_MS);
  }
}

/** Only the chain ends a signature, whatever the clocks of phones and servers say. */
async function readChainTime(): Promise<number> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const block = await polygonService
    .getOwnNode()
    .getLatestBlock()
    .catch(() => undefined);
  return (block?.timestamp ?? 0) * 1000;
}

/**
 * Draws the payout on the budget, when none seems to be on its way, and gives the name of the draw. An earlier one counts all the
 * same unless its USDC is still there. "missing": nobody has pressed for it since the cash has left, and its USDC has not come.
 */
export async function drawPayout(
  cashOutId: string,
  amount: bigint,
  owner: string,
): Promise<{ name: string } | 'missing' | 'too-much'> {
  const from = await readWalletHolding(owner);
  noteArrival(cashOutId, from);
  // Whoever has used some cents elsewhere has still not paid it: then far more would be missing.
  forgetLapsed(cashOutId, { ...from, held: from.held + roomForCosts(amount, DOLLAR) }, 0);
  const draw = { name: `payout from ${from.held}`, amount, from, lapsesAt: 0 };
  if (compareWithBudget(cashOutId, draw)) return isMoneyAwaited(cashOutId) ? 'missing' : 'too-much';
  drawOnBudget(cashOutId, draw);
  return draw;
}
