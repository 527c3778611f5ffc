import { type ComponentType, useEffect, useEffectEvent } from 'react';
import { type Late, useOptionalLate } from '@/ui/late';

/** What the launch flow tells the modal of a step. */
export interface LaunchModalProps {
  visible: boolean;
  /** Every way of leaving it. */
  onClose: () => void;
  /** It has left the screen: the next one may come. */
  onDismiss: () => void;
}

/** Fetches the modal of a step when its turn has come. One that can't be fetched is over at once. */
export function LaunchStepModal({
  modal,
  ...step
}: LaunchModalProps & { modal: Late<ComponentType<LaunchModalProps>> }) {
  const Modal = useOptionalLate(modal, false);
  const end = useEffectEvent(step.onDismiss);
  useEffect(() => {
    modal.load().catch(() => end());
  }, [modal]);
  return Modal ? <Modal {...step} /> : null;
}
