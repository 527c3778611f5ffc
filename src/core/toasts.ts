interface ToastOptions {
  description?: string;
  /** Most lines of the text. */
  maxLines?: number;
  /** In milliseconds. */
  duration?: number;
  action?: { label: string; onPress: () => void };
}

type ShowToast = (text: string, options?: ToastOptions) => void;

export interface Toasts {
  success: ShowToast;
  error: ShowToast;
  info: ShowToast;
}

let shown: Toasts | undefined;

/** The core cannot draw: the shell hands it the kit's toasts. Until then they are dropped. */
export function provideToasts(toasts: Toasts): void {
  shown = toasts;
}

export const showSuccessToast: ShowToast = (...toast) => shown?.success(...toast);
export const showErrorToast: ShowToast = (...toast) => shown?.error(...toast);
export const showInfoToast: ShowToast = (...toast) => shown?.info(...toast);
