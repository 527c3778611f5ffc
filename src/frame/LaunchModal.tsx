import { Modal, type ModalProps } from 'react-native';
import { useHoldsToastsBack } from '@/ui/feedback/heldToasts';
import { useLaunchModalDismissal } from './launchModalDismissal';

interface LaunchModalProps extends ModalProps {
  visible: boolean;
  /** The system's way back. */
  onRequestClose: () => void;
}

/** The window of a modal that the app puts up on its own account. It reaches under the system's bars. */
export function LaunchModal({ onDismiss, ...modal }: LaunchModalProps) {
  useHoldsToastsBack(modal.visible);
  const dismissal = useLaunchModalDismissal(modal.visible, onDismiss);
  return <Modal statusBarTranslucent navigationBarTranslucent {...modal} {...dismissal} />;
}
