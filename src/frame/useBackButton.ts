import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { subscribeToBackButton } from '@/platform/backButton';

/** Gives the phone's back button to the screen in front, which has something to go back to by itself. */
export function useBackButton(isWanted: boolean, onPress: () => void): void {
  const isListening = useIsFocused() && isWanted;
  const press = useEffectEvent(onPress);
  useEffect(() => {
    if (!isListening) return;
    return subscribeToBackButton(() => {
      press();
      return true;
    });
  }, [isListening]);
}
