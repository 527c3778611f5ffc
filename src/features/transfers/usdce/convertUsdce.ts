import { delay } from '@/core/chains/delay';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { messageOf } from '@/core/errorMessage';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { WrapError, wrapUsdceToPusd } from '@/core/trading/cash/pusdWrap';

interface UsdceConversion {
  sdk: NuvraSDK | null;
  /** The wallet on the venue that holds the dollars. */
  proxyAddress: string;
  /** All of them, in base units. */
  amountRaw: bigint;
}

export type ConversionResult =
  | { outcome: 'converted' }
  /** It may still happen: it must be neither called failed nor sent again. */
  | { outcome: 'unconfirmed' }
  | { outcome: 'failed'; message: string };

const PAUSES_MS = [0, 1500, 2500, 4000, 4000, 4000];
const LOOK_AGAIN_MS = 30_000;
/** By then, dollars that are still where they were are not on their way. */
const LONGEST_WAY_MS = 5 * 60_000;

type Held = Pick<UsdceConversion, 'proxyAddress' | 'amountRaw'>;

const hasLeft = async ({ proxyAddress, amountRaw }: Held): Promise<boolean> =>
  (await polygonService.getCashBalances(proxyAddress)).usdce < amountRaw;

/** Turns the older dollars of a wallet into cash, once. `onDoubt` is told when the answer to it was lost. */
export async function convertUsdce(
  { sdk, proxyAddress, amountRaw }: UsdceConversion,
  onDoubt: () => void,
): Promise<ConversionResult> {
  const { settle, assertCurrent } = noteOwner();
  const isGone = () => settle(hasLeft({ proxyAddress, amountRaw })).catch(() => false);
  try {
    await settle(wrapUsdceToPusd({ sdk, proxyAddress, amountRaw }));
    return { outcome: 'converted' };
  } catch (error) {
    assertCurrent();
    if (!(error instanceof WrapError && error.outcome === 'unknown')) {
      // An earlier conversion, whose answer was lost, may be why there is nothing left to take.
      if (await isGone()) return { outcome: 'converted' };
      return { outcome: 'failed', message: messageOf(error) ?? '' };
    }
  }
  onDoubt();
  for (const pause of PAUSES_MS) {
    await settle(delay(pause));
    if (await isGone()) return { outcome: 'converted' };
  }
  assertCurrent();
  return { outcome: 'unconfirmed' };
}

/** How an unconfirmed conversion ends. One that turns up later than that takes nothing from another one. */
export async function findConversionEnd(held: Held): Promise<ConversionResult> {
  const { settle } = noteOwner();
  const endsAt = Date.now() + LONGEST_WAY_MS;
  for (;;) {
    await settle(delay(LOOK_AGAIN_MS));
    const isGone = await settle(hasLeft(held).catch(() => undefined));
    if (isGone) return { outcome: 'converted' };
    if (isGone === false && Date.now() >= endsAt) return { outcome: 'failed', message: '' };
  }
}
