import { useEffect, useRef, useState } from 'react';
import type { UnifiedTradingSetupState } from '@/core/trading/setup/setupState';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { parseLegacyUsdceRaw } from './usdce/legacyUsdce';

/** What the markets tab takes of it. */
export type PolymarketSetup = Pick<
  UnifiedTradingSetupState,
  'state' | 'setupReason' | 'isEnabling' | 'enableTrading' | 'refetchBalance' | 'polymarketBalanceBreakdown'
>;

/**
 * Tells whether the person can trade, and what their wallet on the venue holds. It is loaded once the first cards
 * stand. While another screen covers the tab, nothing is asked and nothing changes.
 */
export function PolymarketSetupSource({
  isActive,
  onChange,
}: {
  isActive: boolean;
  onChange: (setup: PolymarketSetup) => void;
}) {
  // The chain is asked for older dollars again and again while there are any, otherwise once.
  const [hasNoUsdce, setHasNoUsdce] = useState(false);
  const setup = useUnifiedTradingSetup('polymarket', { enabled: isActive, withBalance: !hasNoUsdce });
  const { state, setupReason, isEnabling, polymarketBalanceBreakdown } = setup;
  if (
    !hasNoUsdce &&
    polymarketBalanceBreakdown &&
    parseLegacyUsdceRaw(polymarketBalanceBreakdown.usdceRaw) === 0n
  )
    setHasNoUsdce(true);

  const latest = useRef(setup);
  useEffect(() => {
    latest.current = setup;
  });
  useEffect(() => {
    if (!isActive) return;
    onChange({
      state,
      setupReason,
      isEnabling,
      polymarketBalanceBreakdown,
      enableTrading: (callbacks) => latest.current.enableTrading(callbacks),
      refetchBalance: () => latest.current.refetchBalance(),
    });
  }, [isActive, onChange, state, setupReason, isEnabling, polymarketBalanceBreakdown]);
  return null;
}
