import { legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import type { TrackedBridge } from '@/frame/trackers/BridgeTrackerProvider';
import { showLoadingToast, showSuccessToast } from '@/ui/feedback/showToast';
import { dismissToast } from '@/ui/feedback/toastLayer';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';

const CHAIN_LABELS: Readonly<Record<string, string | undefined>> = {
  bsc: 'BSC',
  base: 'Base',
  solana: 'Solana',
};

interface Surroundings {
  /** Reads the wallet anew, then tells how much it holds of the token that should arrive. */
  readBalance(): Promise<number>;
  hide(): void;
}

/** Shows that a bridge is under way until its money is in the wallet. The returned function ends it. */
export function followTrackedBridge(bridge: TrackedBridge, { readBalance, hide }: Surroundings): () => void {
  const { txHash, toAmount, initialBalance, startTime, estimatedTime } = bridge;
  const id = `bridge-${txHash}`;
  let isWatching = true;
  let isChecking = false;
  const elapsedSeconds = () => Math.floor((Date.now() - startTime) / 1000);

  async function check(): Promise<void> {
    if (!isWatching || isChecking) return;
    isChecking = true;
    // After a failed read the next tick tries again.
    const balance = await readBalance().catch(() => initialBalance);
    isChecking = false;
    if (!isWatching || !hasArrived(balance - initialBalance, toAmount, elapsedSeconds())) return;
    isWatching = false;
    haptics.success();
    const description = t('swap.bridge.fundsAvailable', 'Your funds are available now.');
    showSuccessToast(t('swap.bridge.transferComplete', 'Transfer complete'), {
      id,
      description,
      duration: 3000,
    });
    hide();
  }

  showLoadingToast(t('swap.bridge.transferInProgress', 'Transfer in progress'), {
    id,
    description: describe(bridge),
    onDismiss() {
      isWatching = false;
      hide();
    },
  });
  const timers = [
    setInterval(() => elapsedSeconds() > 1.5 * estimatedTime && void check(), 1000),
    setInterval(() => void check(), 30_000),
  ];
  return () => {
    for (const timer of timers) clearInterval(timer);
    if (isWatching) dismissToast(id);
    isWatching = false;
  };
}

/** Fees and moving prices take some of what was expected; after a minute much less is believed, too. */
export function hasArrived(received: number, expected: number, elapsedSeconds: number): boolean {
  if (expected <= 0) return received > 0;
  return received >= expected - 0.2 * expected || (elapsedSeconds > 60 && received > 0.3 * expected);
}

function describe({ fromToken, toToken, fromAmount, toAmount }: TrackedBridge): string {
  const symbolOf = ({ symbol }: TrackedBridge['toToken']) =>
    symbol || t('swap.bridge.tokenFallback', 'Token');
  const chainOf = ({ chainID }: TrackedBridge['toToken']) =>
    CHAIN_LABELS[chainID] ?? t('assistant.card.unknown', 'Unknown');
  return t(
    'swap.bridge.transferDescription',
    '{{fromAmount}} {{fromSymbol}} ({{fromChain}}) → {{toAmount}} {{toSymbol}} ({{toChain}})',
    {
      fromAmount: formatBridgeAmount(fromAmount),
      fromSymbol: symbolOf(fromToken),
      fromChain: chainOf(fromToken),
      toAmount: formatBridgeAmount(toAmount),
      toSymbol: symbolOf(toToken),
      toChain: chainOf(toToken),
    },
  );
}

export function formatBridgeAmount(amount: number): string {
  if (!Number.isFinite(amount)) return '0';
  if (amount >= 1) return amount.toFixed(4).replace('.0000', '');
  if (amount >= 0.0001) return amount.toFixed(4).replace(/\.?0+$/, '');
  return legacyNumberToDecimalString(Number(amount.toPrecision(3))) ?? '0';
}
