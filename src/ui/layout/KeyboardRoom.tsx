import type { ReactNode } from 'react';
import { KeyboardAvoidingView } from 'react-native-keyboard-controller';

/**
 * Ends above the phone's keyboard while that is up. The app reaches from edge to edge, where the system no longer makes
 * room by itself: forms stand in this, or the keyboard would cover them.
 */
export function KeyboardRoom({ children }: { children: ReactNode }) {
  return (
    <KeyboardAvoidingView behavior="padding" automaticOffset style={{ flex: 1 }}>
      {children}
    </KeyboardAvoidingView>
  );
}
