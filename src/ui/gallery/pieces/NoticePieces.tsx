import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { type BannerTone, ErrorBanner } from '@/ui/feedback/ErrorBanner';
import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showToast,
  showWarningToast,
} from '@/ui/feedback/showToast';
import { Specimen } from '../Specimen';

const tones: readonly BannerTone[] = ['error', 'warning', 'info', 'success', 'primary'];
const toasts: Record<string, () => void> = {
  Success: () => showSuccessToast('Order filled', { description: '24.1 shares at 62¢' }),
  Error: () => showErrorToast('Order not placed', { action: { label: 'Retry', onPress: () => undefined } }),
  Info: () => showInfoToast('Markets open at 9:30'),
  Warning: () => showWarningToast('Low balance', { onPress: () => showInfoToast('Opened') }),
  Loading: () => {
    showLoadingToast('Sending 20 USDC…', { id: 'gallery.send' });
    setTimeout(() => showSuccessToast('Sent', { id: 'gallery.send' }), 2000);
  },
  Below: () => showToast({ text: 'At the bottom', position: 'bottom-center' }),
};

export function NoticePieces() {
  return (
    <>
      <Specimen name="Toasts" inline>
        {Object.entries(toasts).map(([label, show]) => (
          <Button key={label} size="small" variant="secondary" onPress={show}>
            {label}
          </Button>
        ))}
      </Specimen>
      <Specimen name="Banners">
        {tones.map((tone) => (
          <ErrorBanner
            key={tone}
            tone={tone}
            message={`Prices are delayed (${tone})`}
            action={{ label: 'Reload', onPress: () => undefined }}
            onClose={() => undefined}
          />
        ))}
      </Specimen>
      <Specimen name="Empty states">
        <EmptyState variant="noConnection" primaryAction={{ onPress: () => undefined }} />
        <EmptyState
          variant="noTokens"
          size="large"
          animated={false}
          primaryAction={{ onPress: () => undefined, variant: 'primary' }}
          secondaryAction={{ onPress: () => undefined }}
        />
        <EmptyState variant="custom" useSadEmoji size="small" title="This post is gone" />
      </Specimen>
    </>
  );
}
