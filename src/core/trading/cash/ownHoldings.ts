import { delay } from '@/core/chains/delay';
import { readTokenBalance } from '@/core/chains/evm/abi';
import { baseChainService } from '@/core/chains/evm/BaseChainService';
import type { EvmProvider } from '@/core/chains/evm/EvmProvider';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { getHyperliquidCashState } from '@/core/hyperliquid/cash/cashReads';
import { usdcUnits } from '@/core/hyperliquid/cash/usdc';
import type { Holding } from '@/core/wallet/signing/budget';

/**
 * What the person's places hold, in base units with 6 decimals. Signatures hang on it, so no node is asked that the backend
 * has named.
 */

/** The cash of a wallet on the venue, in both kinds of its dollars, with what open orders may take of it. */
export const readVenueHolding = async (
  wallet: string,
  dollars: readonly string[] = [POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS],
): Promise<Holding> => ({
  place: `venue ${wallet.toLowerCase()}`,
  held: await readDollars(polygonService.getOwnNode(), wallet, dollars),
});

export const readBaseHolding = async (wallet: string, token: string): Promise<Holding> => ({
  place: `base ${wallet.toLowerCase()}`,
  held: await readDollars(baseChainService.getOwnNode(), wallet, [token]),
});

/** The cash on the exchange that an order for outcomes spends. Not every service counts what lies in perps. */
export const readExchangeHolding = async (owner: string): Promise<Holding> => ({
  place: `exchange ${owner.toLowerCase()}`,
  held: usdcUnits((await getHyperliquidCashState(owner)).spotUsdc) / 100n,
});

/** Nodes may have too much to do for a moment. */
const PAUSES_MS = [500, 1500];

async function readDollars(node: EvmProvider, wallet: string, tokens: readonly string[]): Promise<bigint> {
  const read = () => Promise.all(tokens.map((token) => readTokenBalance(node, wallet, token)));
  for (const pause of PAUSES_MS) {
    const held = await read().catch(() => undefined);
    if (held) return sum(held);
    await delay(pause);
  }
  return sum(
    await read().catch((cause) => {
      throw new HoldingUnknownError('The wallet could not be read', { cause });
    }),
  );
}

const sum = (amounts: readonly bigint[]) => amounts.reduce((total, amount) => total + amount, 0n);

/** What a node says is not written for people. */
class HoldingUnknownError extends Error {
  override name = 'HoldingUnknownError';
  readonly code = 'NETWORK_UNAVAILABLE';
}
