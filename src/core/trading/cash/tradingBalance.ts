import type { Hex } from 'viem';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { readTokenBalance } from '@/core/chains/evm/abi';
import { bnbService } from '@/core/chains/evm/BnbService';
import type { EvmProvider } from '@/core/chains/evm/EvmProvider';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { readText } from '@/core/records';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { BNB_USDT, BNB_USDT_DECIMALS, WBNB_ADDRESS } from '../platformConfig';
import {
  formatSixDecimals,
  parseSdkProxyPusdRaw,
  readCachedPolymarketBalance,
  type UnifiedTradingBalance,
} from './balanceAmounts';

const BNB_SWAP_ROUTER = '0x10ED43C718714eb63d5aA57B78B54704E256024E';
const BNB_DECIMALS = 18;

/** Reads the cash that a person can trade with on a platform. */
export async function fetchUnifiedTradingBalance({
  platform,
  balanceKey,
  evmAddress,
  sdk,
}: {
  platform: string;
  /** The address that holds the cash on Polymarket. */
  balanceKey: string;
  evmAddress: string | null;
  sdk: NuvraSDK | null;
}): Promise<UnifiedTradingBalance> {
  if (platform === 'polymarket') return readPolymarketBalance(balanceKey, sdk);
  if (!evmAddress) throw new Error('No address');
  return readBnbChainBalance(evmAddress);
}

/** The pUSD that no open order has reserved, as the exchange sees it; undefined when it does not tell. */
export function readAvailablePusd(): Promise<bigint | undefined> {
  return getPredictionsClient()
    .getBalance('polymarket')
    .then(({ balance }) => parseSdkProxyPusdRaw({ balance: readText(balance) }))
    .catch(() => undefined);
}

async function readPolymarketBalance(wallet: string, sdk: NuvraSDK | null): Promise<UnifiedTradingBalance> {
  const exchangeReading = readAvailablePusd();
  const { pusd, usdce } = await polygonService.getCashBalances(wallet).catch(async (chainError) => {
    const pusd = parseSdkProxyPusdRaw(
      await sdk?.predictionMarkets?.getProxyBalance?.().catch(() => undefined),
    );
    if (pusd === undefined) throw chainError;
    // The backend says nothing of the older dollars: they are as they were last read.
    return { pusd, usdce: readCachedPolymarketBalance(queryClient, wallet)?.usdceRaw };
  });
  const available = await exchangeReading;
  const tradeable = available !== undefined && available < pusd ? available : pusd;
  return {
    cash: formatSixDecimals(tradeable),
    bnb: null,
    bnbPriceUsdt: 0,
    polymarket: {
      pusd: formatSixDecimals(pusd),
      ...(usdce !== undefined && { usdce: formatSixDecimals(usdce), usdceRaw: String(usdce) }),
      tradeable: formatSixDecimals(tradeable),
      pusdRaw: String(pusd),
      tradeableRaw: String(tradeable),
    },
  };
}

async function readBnbChainBalance(address: string): Promise<UnifiedTradingBalance> {
  const provider = bnbService.getProvider();
  const [usdt, bnb, price] = await Promise.all([
    readTokenBalance(provider, address, BNB_USDT),
    provider.getBalance(address),
    readBnbPrice(provider).catch(() => 0n),
  ]);
  return {
    cash: formatRawAmount(usdt, BNB_USDT_DECIMALS),
    bnb: formatRawAmount(bnb, BNB_DECIMALS),
    bnbPriceUsdt: Number(formatRawAmount(price, BNB_USDT_DECIMALS)),
  };
}

/** What the router would give for one BNB, in base units of USDT. */
async function readBnbPrice(provider: EvmProvider): Promise<bigint> {
  const { decodeFunctionResult, encodeFunctionData, parseAbi } = await import('viem/utils');
  const abi = parseAbi(['function getAmountsOut(uint256 amountIn, address[] path) view returns (uint256[])']);
  const path: Hex[] = [WBNB_ADDRESS, BNB_USDT];
  const data = encodeFunctionData({ abi, args: [10n ** BigInt(BNB_DECIMALS), path] });
  return decodeFunctionResult({ abi, data: await provider.call({ to: BNB_SWAP_ROUTER, data }) })[1] ?? 0n;
}
