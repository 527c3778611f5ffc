import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showWarningToast,
} from '@/ui/feedback/showToast';

/**
 * Toasts that follow each other, as those of running work do. Nothing cancels them: they come also after whoever started
 * them has left the screen.
 */

const UNTIL_REPLACED = Number.POSITIVE_INFINITY;

const after = (delayMs: number, show: () => void): void => void setTimeout(show, delayMs);

export function showReplacedSteps(): void {
  const id = 'dev-replace';
  showLoadingToast('Step 1: Submitting...', { id, duration: UNTIL_REPLACED });
  after(1500, () => showInfoToast('Step 2: Confirming...', { id, duration: UNTIL_REPLACED }));
  after(3000, () => showSuccessToast('Step 3: Done!', { id, duration: 3000 }));
}

export function showManyAtOnce(): void {
  showSuccessToast('Toast 1 — Success');
  after(400, () => showErrorToast('Toast 2 — Error'));
  after(800, () => showInfoToast('Toast 3 — Info'));
  after(1200, () => showWarningToast('Toast 4 — Warning'));
  after(1600, () => showLoadingToast('Toast 5 — Loading', { id: 'dev-rapid-5', duration: 2000 }));
}

export function showCopyTradeSteps(): void {
  const id = 'dev-copy-trade';
  showLoadingToast('Copying trade: Buy 100 @ $0.62', { id, duration: UNTIL_REPLACED });
  after(2000, () =>
    showSuccessToast('Copied: Buy 100 "Will it snow in Oslo?" @ $0.62', { id, duration: 4000 }),
  );
}

export function showBridgeSteps(): void {
  const id = 'dev-bridge';
  showLoadingToast('Transfer in progress', {
    id,
    duration: UNTIL_REPLACED,
    description: '0.5 SOL → 0.0021 ETH',
  });
  after(2500, () =>
    showSuccessToast('Transfer complete!', { id, duration: 3000, description: 'Funds are now available' }),
  );
}
