import type { UnifiedTradingSetupState } from '@/core/trading/setup/setupState';

/** Whether a linked account's key is on this device; undefined while that is being found out. */
export type DockAccountCapability = 'local_signer' | 'reimport_required' | undefined;

export type FundsStep = 'enableTrading' | 'setUp' | 'addFunds';

/** Where the funds button of the managed account leads. */
export function getManagedFundsStep(
  setup: Pick<UnifiedTradingSetupState, 'state' | 'setupReason'>,
): FundsStep {
  const { state, setupReason } = setup;
  if (setupReason === 'wallet_session_required' || setupReason === 'readiness_unavailable')
    return 'enableTrading';
  return state === 'needs_setup' ? 'setUp' : 'addFunds';
}
