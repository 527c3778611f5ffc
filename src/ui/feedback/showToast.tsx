import { ActivityIndicator } from 'react-native';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { CustomToast, type CustomToastProps, toastColors } from './CustomToast';
import type { ToastPlacing } from './heldToasts';
import { dismissToast, showInToastLayer, type ToastPosition } from './toastLayer';

export type ToastVariant = 'success' | 'error' | 'info' | 'warning' | 'loading';

export interface ToastOptions extends Omit<CustomToastProps, 'accentColor'> {
  variant?: ToastVariant;
  /** The icon stands without its tinted tile, as a caller's icon does unless this is false. */
  rawIcon?: boolean;
  /** Called after the toast was closed with its close button. */
  onDismiss?: () => void;
  /** Name a toast to replace or dismiss it later. */
  id?: string;
  /** Milliseconds, or Infinity. */
  duration?: number;
  position?: ToastPosition;
  /** It then stays for half the time, unless a duration is given. */
  overlaps?: ToastPlacing['overlaps'];
  isInterim?: ToastPlacing['isInterim'];
  /** Never the end of money that was sent: somebody who hasn't heard of it sends it once more. */
  isNews?: ToastPlacing['isNews'];
}

type VariantOptions = Omit<ToastOptions, 'text' | 'variant'>;

/** Shows a short notice over every screen. Works from anywhere, in and outside components. */
export function showToast({
  id = nextToastId(),
  duration,
  position = 'top-center',
  overlaps,
  isInterim,
  isNews,
  ...options
}: ToastOptions) {
  const { variant = 'info', onDismiss } = options;
  const close = () => {
    dismissToast(id);
    onDismiss?.();
  };
  showInToastLayer(<VariantToast {...options} variant={variant} onDismiss={close} />, {
    id,
    duration: duration ?? (variant === 'loading' ? Number.POSITIVE_INFINITY : overlaps ? 1500 : 3000),
    position,
    overlaps,
    isInterim,
    isNews: isNews ?? variant === 'loading',
  });
}

const shortcut =
  (variant: ToastVariant) =>
  (text: string, options: VariantOptions = {}): void =>
    showToast({ ...options, text, variant });

export const showSuccessToast = shortcut('success');
export const showErrorToast = shortcut('error');
export const showInfoToast = shortcut('info');
export const showWarningToast = shortcut('warning');
/** Stays until it is dismissed or replaced: give it an id and show the outcome under the same one. */
export const showLoadingToast = shortcut('loading');

let lastStamp = 0;

/** The time, moved on where toasts come within one millisecond: each is a toast of its own. */
function nextToastId(): string {
  lastStamp = Math.max(Date.now(), lastStamp + 1);
  return `toast-${lastStamp}`;
}

const looks: Record<ToastVariant, { icon: string; accent: string }> = {
  success: { icon: 'checkmark-circle', accent: toastColors.success },
  error: { icon: 'alert-circle', accent: toastColors.error },
  info: { icon: 'information-circle', accent: toastColors.primary },
  warning: { icon: 'alert-circle-outline', accent: toastColors.warning },
  loading: { icon: 'information-circle', accent: toastColors.secondaryText },
};

function VariantToast({
  variant,
  icon,
  rawIcon = icon !== undefined,
  rightIcon,
  ...body
}: Omit<ToastOptions, 'id' | 'duration' | 'position' | keyof ToastPlacing> & { variant: ToastVariant }) {
  const { icon: glyph, accent } = looks[variant];
  const spinner = variant === 'loading' ? <ActivityIndicator size="small" color={accent} /> : undefined;
  return (
    <CustomToast
      {...body}
      accentColor={accent}
      isUrgent={variant === 'error'}
      icon={icon ?? <NativeIcon name={glyph} size={18} color={accent} />}
      rawIcon={rawIcon}
      rightIcon={rightIcon ?? spinner}
    />
  );
}
