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

/** Turns the older dollars of a wallet into cash, once. `onDoubt` is told when the answer to it was lost. */
export async function convertUsdce(
  { sdk, proxyAddress, amountRaw }: UsdceConversion,
  onDoubt: () => void,
): Promise<ConversionResult> {
  const { settle, assertCurrent } = noteOwner();
  const hasLeft = async (): Promise<boolean> => {
    const { usdce } = await settle(polygonService.getCashBalances(proxyAddress));
    return usdce < amountRaw;
  };
  try {
    await settle(wrapUsdceToPusd({ sdk, proxyAddress, amountRaw }));
    return { outcome: 'converted' };
  } catch (error) {
    assertCurrent();
    if (!(error instanceof WrapError && error.outcome === 'unknown')) {
      // An earlier conversion, whose answer was lost, may be why there is nothing left to take.
      if (await hasLeft().catch(() => false)) return { outcome: 'converted' };
      return { outcome: 'failed', message: messageOf(error) ?? '' };
    }
  }
  onDoubt();
  for (const pause of PAUSES_MS) {
    await settle(delay(pause));
    if (await hasLeft().catch(() => false)) return { outcome: 'converted' };
  }
  assertCurrent();
  return { outcome: 'unconfirmed' };
}
