import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { coinLogo } from '@/core/chains/endpoints';
import type { PolygonBalances } from '@/core/chains/evm/PolygonService';
import { NATIVE_TOKEN_META, POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS } from '@/core/chains/nativeTokens';
import {
  POLYGON_NATIVE_USDC_ADDRESS,
  POLYGON_PUSD_ADDRESS,
  POLYGON_STABLECOIN_DECIMALS,
  POLYGON_USDC_ADDRESS,
  POLYGON_USDT_ADDRESS,
} from '@/core/chains/polygonTokens';
import { APP_CHAIN } from '@/core/sdk/chains';
import { polygonBalanceKeys } from '../portfolio/keys';
import { NO_TOKENS, type PortfolioToken } from '../portfolio/portfolioToken';
import { PREDICTION_CASH_BALANCE_SOURCE } from '../portfolio/predictionCash';
import { describeChainRead, rowOfKnownToken, useChainReadOptions } from './chainReads';

/** What the person's own address holds on Polygon, and the cash in their wallet on the venue. */
interface PolygonBalanceRecord extends PolygonBalances {
  polymarketCash: bigint;
  polymarketProxy: string | null;
}

async function fetchBalances(
  evmAddress: string | undefined,
  polymarketProxy: string | null,
  lastCash: () => bigint | undefined,
): Promise<PolygonBalanceRecord> {
  if (!evmAddress) throw new Error('No EVM address');
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const [own, cash] = await Promise.all([
    polygonService.getAllBalances(evmAddress),
    // One bad read must not show the person's cash as gone.
    polymarketProxy ? polygonService.getPusdBalance(polymarketProxy).catch(lastCash) : undefined,
  ]);
  return { ...own, polymarketCash: cash ?? 0n, polymarketProxy };
}

function toRows({ pol, usdc, usdce, pusd, usdt, polymarketCash }: PolygonBalanceRecord): PortfolioToken[] {
  const dollar = (symbol: string, name: string, address: string, raw: bigint) =>
    rowOfKnownToken(
      APP_CHAIN.POLYGON,
      {
        symbol,
        name,
        address,
        decimals: POLYGON_STABLECOIN_DECIMALS,
        logoURI: coinLogo(symbol),
        priceUsd: 1,
      },
      raw,
    );
  // Not under the zero address: that also stands for BNB, and a look-up without a chain would mix them up.
  const coin = { ...NATIVE_TOKEN_META.polygon, address: POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS };
  return [
    {
      ...rowOfKnownToken(APP_CHAIN.POLYGON, { ...coin, name: 'POL', logoURI: coinLogo('POL') }, pol),
      is_native: true,
    },
    dollar('USDC', 'USD Coin', POLYGON_NATIVE_USDC_ADDRESS, usdc),
    dollar('USDC.e', 'USD Coin (Bridged)', POLYGON_USDC_ADDRESS, usdce),
    dollar('USDT', 'Tether USD', POLYGON_USDT_ADDRESS, usdt),
    // Named by its symbol: under the venue's name it would pass for prediction cash.
    dollar('pUSD', 'pUSD', POLYGON_PUSD_ADDRESS, pusd),
    {
      ...dollar('pUSD', 'Polymarket Cash', POLYGON_PUSD_ADDRESS, polymarketCash),
      balanceSource: PREDICTION_CASH_BALANCE_SOURCE,
    },
  ].filter(({ uiAmount }) => uiAmount > 0);
}

/** The signed-in person's Polygon balances, as the exact record and as rows. */
export function usePolygonBalances({ enabled = true }: { enabled?: boolean } = {}) {
  const { evmAddress, options } = useChainReadOptions(enabled);
  const proxyAddress = useAuth().user?.polymarketProxyAddress || null;
  const query = useQuery({
    ...options,
    queryKey: polygonBalanceKeys.balances(evmAddress, proxyAddress),
    queryFn: ({ client, queryKey }) =>
      fetchBalances(
        evmAddress,
        proxyAddress,
        () => client.getQueryData<PolygonBalanceRecord>(queryKey)?.polymarketCash,
      ),
  });
  const { data } = query;
  const polygonTokens = useMemo(() => (data ? toRows(data) : NO_TOKENS), [data]);
  return { polygonBalances: data, polygonTokens, ...describeChainRead(query, evmAddress) };
}
