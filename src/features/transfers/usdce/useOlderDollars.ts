import { useEffect } from 'react';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { parseLegacyUsdceRaw, useUnsettledConversion } from './legacyUsdce';

/** What was converted has left. When the same amount comes once more, it is other money. */
export function useConversionMemory(usdceRaw: string | undefined): void {
  useEffect(() => {
    const { balanceRaw } = useUnsettledConversion.getState();
    const hasLeft = balanceRaw !== null && usdceRaw !== undefined && usdceRaw !== String(balanceRaw);
    if (hasLeft) useUnsettledConversion.setState({ balanceRaw: null });
  }, [usdceRaw]);
}

/** In base units: the dollars on Polymarket that can't trade yet, and that no total counts. 0 once they are being converted. */
export function useOlderDollars(enabled: boolean): bigint {
  const { polymarketBalanceBreakdown } = useUnifiedTradingSetup('polymarket', {
    enabled,
    balanceEveryMs: 60_000,
  });
  const unsettledRaw = useUnsettledConversion(({ balanceRaw }) => balanceRaw);
  const usdceRaw = polymarketBalanceBreakdown?.usdceRaw;
  useConversionMemory(usdceRaw);
  const raw = parseLegacyUsdceRaw(usdceRaw);
  return raw === unsettledRaw ? 0n : raw;
}
