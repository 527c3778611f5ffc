import type { SetupStepId } from '@/core/trading/setup/setupState';
import type { Translate } from '@/ui/language';

export const PLATFORM_LABELS: Partial<Record<string, string>> = { polymarket: 'Polymarket' };

/** Reassurances for whoever offers the setup. */
export const TRUST_SIGNALS = [
  'This is a one-time setup',
  'No funds will be transferred',
  'You can revoke anytime',
] as const;

export function getStepLabel(stepId: SetupStepId, t: Translate): string {
  switch (stepId) {
    case 'proxy_deploy':
      return t('tradingSetup.step.wallet', 'Create Deposit Wallet');
    case 'auth':
      return t('tradingSetup.step.auth', 'Authenticate');
    case 'approvals':
      return t('tradingSetup.step.approvals', 'Approve Contracts');
  }
}
