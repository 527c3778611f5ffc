import { BackHandler } from 'react-native';

/** Subscribes to the phone's back button, newest listener first. Answering true keeps the press from the others. */
export function subscribeToBackButton(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
