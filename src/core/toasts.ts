interface ToastOptions {
  description?: string;
  /** Most lines of the text. */
  maxLines?: number;
  /** In milliseconds. */
  duration?: number;
  /** A step on the way: once covered by other news, it does not come back. */
  isInterim?: boolean;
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
export function provideToasts(kit: Toasts): void {
  shown = kit;
}

export const toasts: Toasts = {
  success: (...toast) => shown?.success(...toast),
  error: (...toast) => shown?.error(...toast),
  info: (...toast) => shown?.info(...toast),
};
