import type { FunctionComponent, ReactNode } from 'react';

type Frame = FunctionComponent<{ children: ReactNode }> | undefined;

/** What all toasts stand in, and each deck of them. Only phones need something of their own. */
export const ToastOverlay: Frame = undefined;
export const ToastRoot: Frame = undefined;
