import { NativeIcon } from '@/ui/controls/NativeIcon';
import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showToast,
  showWarningToast,
} from '@/ui/feedback/showToast';
import { showBridgeSteps, showCopyTradeSteps, showManyAtOnce, showReplacedSteps } from './toastSequences';

interface ToastSample {
  id: string;
  label: string;
  /** A Material Community glyph. */
  icon: string;
  show(): void;
}

interface ToastSampleGroup {
  title: string;
  caption: string;
  samples: readonly ToastSample[];
}

/** Everything that a toast can look like and do. */
export const TOAST_SAMPLES: readonly ToastSampleGroup[] = [
  {
    title: 'Variants',
    caption: 'Each toast variant with default styling',
    samples: [
      {
        id: 'success',
        label: 'Success',
        icon: 'check-circle-outline',
        show: () => showSuccessToast('Transfer complete!'),
      },
      {
        id: 'error',
        label: 'Error',
        icon: 'alert-circle-outline',
        show: () => showErrorToast('Trade failed: Buy 100 shares @ $0.52'),
      },
      {
        id: 'info',
        label: 'Info',
        icon: 'information-outline',
        show: () => showInfoToast('Address copied to clipboard'),
      },
      {
        id: 'warning',
        label: 'Warning',
        icon: 'alert-outline',
        show: () => showWarningToast('Retrying trade: Buy 50 shares'),
      },
      {
        id: 'loading',
        label: 'Loading',
        icon: 'progress-clock',
        show: () => showLoadingToast('Transfer in progress', { id: 'dev-loading', duration: 3000 }),
      },
    ],
  },
  {
    title: 'With Description',
    caption: 'Two-line toasts with subtitle text',
    samples: [
      {
        id: 'successDescription',
        label: 'Success + desc',
        icon: 'text-box-check-outline',
        show: () =>
          showSuccessToast('Transfer complete!', { description: 'Funds are now available in your wallet' }),
      },
      {
        id: 'errorDescription',
        label: 'Error + desc',
        icon: 'text-box-remove-outline',
        show: () => showErrorToast('Swap failed', { description: 'Quote expired. Fetching new quote...' }),
      },
      {
        id: 'loadingDescription',
        label: 'Loading + desc',
        icon: 'text-box-outline',
        show: () =>
          showLoadingToast('Processing order', {
            id: 'dev-loading-desc',
            duration: 3000,
            description: 'Buy 250 shares @ $0.48 on Polymarket',
          }),
      },
    ],
  },
  {
    title: 'With Action',
    caption: 'Toasts with tappable action button',
    samples: [
      {
        id: 'successAction',
        label: 'Success + action',
        icon: 'gesture-tap',
        show: () =>
          showSuccessToast('Order matched: Buy 100 @ $0.52', {
            duration: 5000,
            action: { label: 'View', onPress: () => showInfoToast('Action pressed!') },
          }),
      },
      {
        id: 'infoAction',
        label: 'Info + action',
        icon: 'gesture-tap',
        show: () =>
          showInfoToast('Copy trading enabled', {
            duration: 5000,
            description: 'Following @whale_trader',
            action: { label: 'Undo', onPress: () => showWarningToast('Copy trading disabled') },
          }),
      },
    ],
  },
  {
    title: 'Custom Icons',
    caption: 'Custom icon and rawIcon flag',
    samples: [
      {
        id: 'customIcon',
        label: 'Custom icon',
        icon: 'star-outline',
        show: () =>
          showToast({
            text: 'Price alert triggered!',
            variant: 'success',
            icon: <NativeIcon name="notifications" size={18} color="#34D399" />,
            rawIcon: true,
          }),
      },
      {
        id: 'tintedIcon',
        label: 'Icon with tint bg',
        icon: 'circle-slice-8',
        show: () =>
          showToast({
            text: 'New achievement unlocked',
            variant: 'info',
            icon: <NativeIcon name="trophy" size={18} color="#6366F1" />,
            rawIcon: false,
          }),
      },
    ],
  },
  {
    title: 'Positions & Durations',
    caption: 'Placement and timing variations',
    samples: [
      {
        id: 'top',
        label: 'Top center',
        icon: 'arrow-up-circle-outline',
        show: () => showInfoToast('Top center toast', { position: 'top-center' }),
      },
      {
        id: 'bottom',
        label: 'Bottom center',
        icon: 'arrow-down-circle-outline',
        show: () => showInfoToast('Bottom center toast', { position: 'bottom-center' }),
      },
      {
        id: 'short',
        label: 'Short (1s)',
        icon: 'timer-sand',
        show: () => showInfoToast('Gone in 1 second', { duration: 1000 }),
      },
      {
        id: 'long',
        label: 'Long (8s)',
        icon: 'timer-outline',
        show: () => showInfoToast('Sticking around for 8 seconds', { duration: 8000 }),
      },
    ],
  },
  {
    title: 'Replace & Stack',
    caption: 'ID-based replacement and rapid fire',
    samples: [
      {
        id: 'replace',
        label: 'Replaceable (tap x3)',
        icon: 'swap-horizontal',
        show: showReplacedSteps,
      },
      {
        id: 'rapid',
        label: 'Rapid fire (5 toasts)',
        icon: 'animation-outline',
        show: showManyAtOnce,
      },
    ],
  },
  {
    title: 'Real Scenarios',
    caption: 'Patterns used across the app',
    samples: [
      {
        id: 'trade',
        label: 'Trade executed',
        icon: 'swap-vertical',
        show: () =>
          showSuccessToast('Sold 250 shares for $48.50', {
            duration: 4000,
            action: { label: 'Details', onPress: () => showInfoToast('Navigating to trade...') },
          }),
      },
      {
        id: 'copyTrade',
        label: 'Copy trade flow',
        icon: 'content-copy',
        show: showCopyTradeSteps,
      },
      {
        id: 'bridge',
        label: 'Bridge flow',
        icon: 'bridge',
        show: showBridgeSteps,
      },
      {
        id: 'longText',
        label: 'Error with long text',
        icon: 'text-long',
        show: () =>
          showErrorToast(
            'Invalid address. Must be a 0x... Ethereum address (42 chars). Please check and try again.',
            { duration: 5000 },
          ),
      },
    ],
  },
];
