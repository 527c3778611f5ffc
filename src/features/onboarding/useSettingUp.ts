import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useSignInReady } from '@/features/signIn/useSignInReady';
import { endSettingUp, useIsSettingUp } from './settingUp';

/** Whether whoever has just signed in still waits for their wallet. Once it is there, they are led to the markets. */
export function useSettingUp(): boolean {
  const isSettingUp = useIsSettingUp();
  const isReady = useSignInReady(isSettingUp);
  // Of two entry screens only the one in front leads on, and the wait ends when it has left.
  const leave = useCallback(() => {
    if (!isReady) return;
    // Unguarded: dropped for a double tap, it would leave the person waiting for ever.
    router.replace('/(tabs)/prediction');
    return endSettingUp;
  }, [isReady]);
  useFocusEffect(leave);
  return isSettingUp;
}
