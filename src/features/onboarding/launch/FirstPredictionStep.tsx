import { type Href, router } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import {
  FIRST_PREDICTION_PICKER,
  useFirstPredictionEntryStore,
} from '@/core/sdk/predictions/firstPredictionEntry';
import { FirstPredictionInvitationModal } from '../firstPrediction/FirstPredictionInvitationModal';
import type { LaunchModalProps } from './LaunchStepModal';

/** Invites somebody to a first prediction that Nuvra pays for. */
export function FirstPredictionStep({ visible, onClose, onDismiss }: LaunchModalProps) {
  const { user } = useAuth();
  return (
    <FirstPredictionInvitationModal
      visible={visible}
      onShow={() => useFirstPredictionEntryStore.getState().markInvited(String(user?.id ?? ''))}
      onChoose={() => {
        onClose();
        // Unguarded: the guard would drop it right after the press that closed the interests.
        router.push(FIRST_PREDICTION_PICKER as Href);
      }}
      onNotNow={onClose}
      onDismiss={onDismiss}
    />
  );
}
