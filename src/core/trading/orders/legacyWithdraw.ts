import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';

/** The trade screen closes first. */
const OPEN_DELAY_MS = 250;

interface LegacyWithdrawParams {
  platform: 'polymarket';
  mode: 'moveToDeposit';
  sourceProxyAddress: string;
  targetProxyAddress: string;
}

let openPredictionWithdraw: ((params: LegacyWithdrawParams) => void) | undefined;

/** The core cannot navigate: the shell hands it the withdraw flow's opener. Without one the prompt has no action. */
export function provideLegacyWithdraw(open: typeof openPredictionWithdraw): void {
  openPredictionWithdraw = open;
}

/** What the withdraw flow is asked for, to empty an old Safe. */
export const buildLegacyWithdraw = (safe: string, depositWallet: string): LegacyWithdrawParams => ({
  platform: 'polymarket',
  mode: 'moveToDeposit',
  sourceProxyAddress: safe,
  targetProxyAddress: depositWallet,
});

/** Tells the person that their cash lies in their old Safe, and offers to move it. */
export function promptLegacyWithdraw(safe: string, depositWallet: string, onBeforeOpen?: () => void): void {
  const owner = noteOwner();
  const params = buildLegacyWithdraw(safe, depositWallet);
  function openLegacyWithdraw(): void {
    onBeforeOpen?.();
    setTimeout(() => {
      if (owner.isCurrent()) openPredictionWithdraw?.(params);
    }, OPEN_DELAY_MS);
  }
  toasts.info(translate('oldSafe.found', 'Old Polymarket Safe funds are still there.'), {
    description: translate(
      'oldSafe.notice',
      'Move these funds into your new Polymarket deposit wallet to keep trading.',
    ),
    duration: 8000,
    ...(openPredictionWithdraw && {
      action: { label: translate('dock.moveFunds', 'Move funds'), onPress: openLegacyWithdraw },
    }),
  });
}
