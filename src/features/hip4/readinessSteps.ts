import type { Translate } from '@/ui/language';

export type TradingReadinessStep =
  | 'guest_mode'
  | 'not_authenticated'
  | 'loading'
  | 'needs_deposit'
  | 'needs_agent_setup'
  | 'needs_agent_unlock'
  | 'needs_builder_fee'
  | 'needs_dex_abstraction'
  | 'ready';

export interface ReadinessFacts {
  isAuthenticated: boolean;
  isGuestMode: boolean;
  areBalancesLoading: boolean;
  hasDeposit: boolean;
  hasAgent: boolean;
  needsUnlock: boolean;
  isBuilderFeeLoading: boolean;
  isBuilderFeeApproved: boolean;
  needsDexAbstraction: boolean;
  /** With a ":" it names a market of a builder's own dex (HIP-3). */
  marketSymbol?: string;
}

/** The first thing that still stands between a person and an order. */
export function readinessStep(facts: ReadinessFacts): TradingReadinessStep {
  if (!facts.isAuthenticated) return facts.isGuestMode ? 'guest_mode' : 'not_authenticated';
  if (facts.areBalancesLoading) return 'loading';
  if (!facts.hasDeposit) return 'needs_deposit';
  if (!facts.hasAgent) return 'needs_agent_setup';
  if (facts.needsUnlock) return 'needs_agent_unlock';
  if (!facts.isBuilderFeeLoading && !facts.isBuilderFeeApproved) return 'needs_builder_fee';
  if (facts.marketSymbol?.includes(':') && facts.needsDexAbstraction) return 'needs_dex_abstraction';
  return 'ready';
}

interface ReadinessCta {
  label: string;
  subtitle?: string;
  icon: string;
  iconFamily: 'Ionicons';
}

/** The button that takes the step. */
export const readinessCta = (step: TradingReadinessStep, t: Translate): ReadinessCta => ({
  ...BUTTONS[step](t),
  iconFamily: 'Ionicons',
});

const BUTTONS: Record<TradingReadinessStep, (t: Translate) => Omit<ReadinessCta, 'iconFamily'>> = {
  guest_mode: (t) => ({
    label: t('perps.market.readiness.guestMode.label', 'Create Wallet to Trade'),
    subtitle: t('perps.market.readiness.guestMode.subtitle', 'Sign up to start trading perpetuals'),
    icon: 'wallet-outline',
  }),
  not_authenticated: (t) => ({
    label: t('perps.market.readiness.notAuthenticated.label', 'Connect Wallet'),
    subtitle: t('perps.market.readiness.notAuthenticated.subtitle', 'Sign in to start trading'),
    icon: 'wallet-outline',
  }),
  loading: (t) => ({
    label: t('perps.market.readiness.loading.label', 'Loading...'),
    icon: 'hourglass-outline',
  }),
  needs_deposit: (t) => ({
    label: t('perps.market.readiness.needsDeposit.label', 'Deposit to Trade'),
    subtitle: t('perps.market.readiness.needsDeposit.subtitle', 'Fund your account to begin'),
    icon: 'add-circle',
  }),
  needs_agent_setup: (t) => ({
    label: t('perps.market.readiness.needsAgentSetup.label', 'Enable Trading'),
    subtitle: t('perps.market.readiness.needsAgentSetup.subtitle', 'One-time setup for seamless trades'),
    icon: 'flash',
  }),
  needs_agent_unlock: (t) => ({
    label: t('perps.market.readiness.needsAgentUnlock.label', 'Unlock Session'),
    subtitle: t('perps.market.readiness.needsAgentUnlock.subtitle', 'Enter PIN to start trading'),
    icon: 'lock-open',
  }),
  needs_builder_fee: (t) => ({
    label: t('perps.market.readiness.needsBuilderFee.label', 'Enable Trading'),
    subtitle: t('perps.market.readiness.needsBuilderFee.subtitle', 'One-time setup for seamless trades'),
    icon: 'flash',
  }),
  needs_dex_abstraction: (t) => ({
    label: t('perps.market.readiness.needsDexAbstraction.label', 'Enable HIP-3 Trading'),
    subtitle: t('perps.market.readiness.needsDexAbstraction.subtitle', 'One-time setup for this market'),
    icon: 'flash',
  }),
  ready: () => ({ label: '', icon: '' }),
};
