import type { ApprovalStatus, SetupStatus } from '@/core/predictions/trading/setup';
import type { PolymarketBalanceBreakdown } from '../cash/balanceAmounts';

/** "no_balance" is also said while the balance has not been read: `isBalanceLoaded` tells the two apart. */
export type TradingReadiness =
  'self_excluded' | 'loading' | 'needs_setup' | 'not_connected' | 'no_balance' | 'ready';

/** Why somebody can't trade on a venue yet. */
export type SetupReason =
  | 'wallet_session_required'
  | 'legacy_safe_migration'
  | 'proxy_not_deployed'
  | 'auth_required'
  | 'approvals_needed'
  | 'readiness_unavailable';

export const SETUP_STEP_IDS = ['proxy_deploy', 'auth', 'approvals'] as const;
export type SetupStepId = (typeof SETUP_STEP_IDS)[number];

export interface EnableTradingCallbacks {
  onStepStart?(stepId: SetupStepId): void;
  onStepComplete?(stepId: SetupStepId): void;
  /** Without it, the message is shown as a toast. */
  onStepFailed?(stepId: SetupStepId, message: string): void;
  onFlowComplete?(): void;
}

/** Whether the person can trade on a platform, with how much, and how trading is turned on. */
export interface UnifiedTradingSetupState {
  state: TradingReadiness;
  /** False only for somebody who has excluded themselves. */
  canOpenPositions: boolean;
  /** Null unless the state is "needs_setup". */
  setupReason: SetupReason | null;
  isEnabled: boolean;
  /** Dollars that the next trade may use. */
  balance: string | null;
  usdtBalance: string | null;
  polymarketBalanceBreakdown: PolymarketBalanceBreakdown | null;
  isBalanceLoaded: boolean;
  isBalanceLoading: boolean;
  isBalanceError: boolean;
  isEnabling: boolean;
  /** Never fails: a failure goes to `onStepFailed`. */
  enableTrading(callbacks?: EnableTradingCallbacks): Promise<void>;
  refetchBalance(): Promise<void>;
  bnbBalance: string | null;
  bnbPriceUsdt: number;
  /** On BNB Smart Chain the USDT plus the BNB at its price; elsewhere `balance`. */
  unifiedBalance: string | null;
  evmAddress: string | null;
  isManagedPolymarketDepositWallet: boolean;
}

const MINIMUM_TRADING_BALANCE = 1;

export function areApprovalsMissing(status: ApprovalStatus | undefined): boolean {
  const { needsApproval, nextAction, approved, total } = status ?? {};
  if (needsApproval === true || nextAction === 'APPROVALS_REQUIRED') return true;
  return typeof approved === 'number' ? approved !== total : approved === false;
}

export interface SetupFacts {
  isPolymarket: boolean;
  /** The hook's own switch. */
  enabled: boolean;
  isSelfExcluded: boolean;
  isProfileLoading: boolean;
  isWalletSessionRequired: boolean;
  isWalletConnecting: boolean;
  /** The wallets could not be read. Those that are known from before will do. */
  isWalletUnread: boolean;
  hasWallet: boolean;
  hasService: boolean;
  isProxyReady: boolean;
  hasLegacySafe: boolean;
  status: SetupStatus | undefined;
  /** The first read of the status is under way. */
  isChecking: boolean;
  hasStatusFailed: boolean;
}

/** The first step that is still to do, by the last status read. */
function findMissingStep({
  isPolymarket,
  isProxyReady,
  hasLegacySafe,
  status,
}: SetupFacts): SetupReason | null {
  if (isPolymarket) {
    if (!isProxyReady || status?.proxyDeployed === false || status?.nextAction === 'SETUP_REQUIRED') {
      return hasLegacySafe ? 'legacy_safe_migration' : 'proxy_not_deployed';
    }
    if (status?.credentialsStored === false || status?.nextAction === 'AUTH_REQUIRED') return 'auth_required';
  }
  return areApprovalsMissing(status) ? 'approvals_needed' : null;
}

export function isTradingEnabled(facts: SetupFacts): boolean {
  return (
    facts.enabled &&
    facts.hasWallet &&
    facts.isProxyReady &&
    !facts.isProfileLoading &&
    !facts.isWalletSessionRequired &&
    !facts.isChecking &&
    !facts.hasStatusFailed &&
    findMissingStep(facts) === null &&
    (!facts.isPolymarket || facts.status?.tradeReady === true)
  );
}

/** `cash` is in dollars. */
export function getReadiness(facts: SetupFacts, cash: string | null): TradingReadiness {
  if (facts.isSelfExcluded) return 'self_excluded';
  if (facts.isProfileLoading) return 'loading';
  if (facts.isWalletSessionRequired) return 'needs_setup';
  if (facts.isWalletConnecting) return 'loading';
  if (!facts.hasWallet) return facts.isWalletUnread ? 'needs_setup' : 'not_connected';
  if (!facts.enabled || !facts.hasService || facts.isChecking) return 'loading';
  if (!isTradingEnabled(facts)) return 'needs_setup';
  return Number(cash ?? 0) >= MINIMUM_TRADING_BALANCE ? 'ready' : 'no_balance';
}

export function getSetupReason(facts: SetupFacts): SetupReason {
  if (facts.isWalletSessionRequired) return 'wallet_session_required';
  return findMissingStep(facts) ?? 'readiness_unavailable';
}
