import { useEffect, useRef, useState } from 'react';
import type { UnifiedTradingSetupState } from '@/core/trading/setup/setupState';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { parseLegacyUsdceRaw } from '@/features/transfers/usdce/legacyUsdce';
import { useConversionMemory } from '@/features/transfers/usdce/useOlderDollars';

/** What the markets tab takes of it. */
export type PolymarketSetup = Pick<
  UnifiedTradingSetupState,
  'state' | 'setupReason' | 'isEnabling' | 'enableTrading' | 'polymarketBalanceBreakdown'
>;

const OFTEN_MS = 20_000;
const SELDOM_MS = 60_000;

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
  // Older dollars can come at any time, as when a cash-out is sent back. They leave by a press here.
  const [hasNoUsdce, setHasNoUsdce] = useState(false);
  const setup = useUnifiedTradingSetup('polymarket', {
    enabled: isActive,
    balanceEveryMs: hasNoUsdce ? SELDOM_MS : OFTEN_MS,
  });
  const { state, setupReason, isEnabling, polymarketBalanceBreakdown } = setup;
  const usdceRaw = polymarketBalanceBreakdown?.usdceRaw;
  const readsNone = usdceRaw !== undefined && parseLegacyUsdceRaw(usdceRaw) === 0n;
  if (readsNone !== hasNoUsdce) setHasNoUsdce(readsNone);
  useConversionMemory(usdceRaw);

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
    });
  }, [isActive, onChange, state, setupReason, isEnabling, polymarketBalanceBreakdown]);
  return null;
}
