import { useEffect, useEffectEvent, useRef } from 'react';
import type { ModalProps } from 'react-native';

/**
 * What a modal that the app puts up on its own account takes for its platform window. `onDismiss` is called once for
 * every closing, one frame after the modal has left the screen, so that the next one never opens over it.
 */
export function useLaunchModalDismissal(
  visible: boolean,
  onDismiss: (() => void) | undefined,
): Pick<ModalProps, 'onDismiss' | 'animationType'> {
  const isOwed = useRef(false);
  // Some platforms report the closing too, before or after that frame.
  const finish = () => {
    if (!isOwed.current) return;
    isOwed.current = false;
    onDismiss?.();
  };
  const finishInFrame = useEffectEvent(finish);
  useEffect(() => {
    if (visible) {
      isOwed.current = true;
      return;
    }
    if (!isOwed.current) return;
    const frame = requestAnimationFrame(() => finishInFrame());
    return () => cancelAnimationFrame(frame);
  }, [visible]);
  return onDismiss ? { onDismiss: finish, animationType: 'none' } : {};
}
