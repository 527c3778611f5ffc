import type { ReactNode } from 'react';
import { FullWindowOverlay } from 'react-native-screens';

/** iPhones draw their sheets over the whole app. Unless told otherwise, VoiceOver reads nothing but this layer. */
export const ToastOverlay = ({ children }: { children: ReactNode }) => (
  <FullWindowOverlay unstable_accessibilityContainerViewIsModal={false}>{children}</FullWindowOverlay>
);

export const ToastRoot = undefined;
