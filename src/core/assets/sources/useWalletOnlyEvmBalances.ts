import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { WalletOnlyBalances } from '@/core/chains/evm/EvmWalletOnlyService';
import { WALLET_ONLY_EVM_CHAINS, type WalletOnlyEvmChainConfig } from '@/core/chains/walletOnlyChains';
import { walletOnlyEvmBalanceKeys } from '../portfolio/keys';
import { type BalanceMap, NO_TOKENS, type PortfolioToken } from '../portfolio/portfolioToken';
import { describeChainRead, rowOfKnownToken, useChainReadOptions } from './chainReads';

interface ChainBalances extends WalletOnlyBalances {
  config: WalletOnlyEvmChainConfig;
}

interface WalletOnlyHoldings {
  walletOnlyEvmTokens: readonly PortfolioToken[];
  /** By lower-case address. */
  walletOnlyEvmBalances: BalanceMap;
  /** Of the tokens; native coins do not count. */
  walletOnlyEvmUsdValue: number;
}

const NOTHING: WalletOnlyHoldings = {
  walletOnlyEvmTokens: NO_TOKENS,
  walletOnlyEvmBalances: {},
  walletOnlyEvmUsdValue: 0,
};

async function fetchBalances(evmAddress: string | undefined): Promise<ChainBalances[]> {
  if (!evmAddress) throw new Error('No EVM address');
  const { getWalletOnlyEvmService } = await import('@/core/chains/evm/EvmWalletOnlyService');
  return Promise.all(
    WALLET_ONLY_EVM_CHAINS.map(async (config) => ({
      config,
      ...(await getWalletOnlyEvmService(config.key).getAllBalances(evmAddress)),
    })),
  );
}

function toHoldings(chains: readonly ChainBalances[]): WalletOnlyHoldings {
  const rows = chains
    .flatMap(({ config, native, tokens }) => [
      { ...rowOfKnownToken(config.key, config.nativeToken, native), is_native: true },
      ...config.tokens.map((token) =>
        rowOfKnownToken(config.key, token, tokens[token.address.toLowerCase()] ?? 0n),
      ),
    ])
    .filter(({ uiAmount }) => uiAmount > 0)
    .map((row) => ({ ...row, walletOnly: true }));
  return {
    walletOnlyEvmTokens: rows,
    walletOnlyEvmBalances: Object.fromEntries(rows.map((row) => [row.address.toLowerCase(), row.uiAmount])),
    walletOnlyEvmUsdValue: rows.reduce((sum, row) => sum + (row.is_native ? 0 : row.valueUsd), 0),
  };
}

/** What the person holds on the chains that the backend does not index. */
export function useWalletOnlyEvmBalances({ enabled = true }: { enabled?: boolean } = {}) {
  const { evmAddress, options } = useChainReadOptions(enabled);
  const query = useQuery({
    ...options,
    queryKey: walletOnlyEvmBalanceKeys.balances(evmAddress),
    queryFn: () => fetchBalances(evmAddress),
  });
  const { data } = query;
  const holdings = useMemo(() => (data ? toHoldings(data) : NOTHING), [data]);
  return { ...holdings, ...describeChainRead(query, evmAddress) };
}
