import { focusManager, onlineManager } from '@tanstack/react-query';
import { getAppState, subscribeToAppState } from '@/platform/appState';
import { subscribeToNetwork } from '@/platform/network';

/**
 * Server data refreshes when the app comes to the foreground and when the network is back. What the phone cannot
 * tell counts as online. Returns what takes both sources away again.
 */
export function installQueryLifecycle(): () => void {
  focusManager.setEventListener((setFocused) => {
    setFocused(getAppState() === 'active');
    return subscribeToAppState((state) => setFocused(state === 'active'));
  });
  onlineManager.setEventListener((setOnline) => {
    let wasReachable = true;
    return subscribeToNetwork(({ isConnected, isInternetReachable }) => {
      // Android sees no internet behind some VPNs, though it is there. If it comes to see it, what has failed is read again.
      if (isInternetReachable && !wasReachable) setOnline(false);
      wasReachable = isInternetReachable !== false;
      setOnline(isConnected !== false);
    });
  });
  return () => {
    focusManager.setEventListener(() => undefined);
    onlineManager.setEventListener(() => () => undefined);
  };
}
