import type { ComponentType, ReactNode } from 'react';

/** What the toasts stand in. Only Android needs something of its own. */
export const ToastOverlay: ComponentType<{ children: ReactNode }> | undefined = undefined;
