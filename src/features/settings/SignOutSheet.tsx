import { useTranslation } from '@/ui/language';
import { closeThenRun } from './closeThenRun';
import { QuestionSheet, type QuestionSheetProps } from './kit/QuestionSheet';

interface SignOutSheetProps extends Pick<QuestionSheetProps, 'scrollRef'> {
  onClose: () => unknown;
  onSignOut: () => Promise<unknown>;
}

/** Asks before somebody leaves. */
export function SignOutSheet({ onClose, onSignOut, scrollRef }: SignOutSheetProps) {
  const { t } = useTranslation();
  return (
    <QuestionSheet
      icon="log-out-outline"
      tone="accent"
      title={t('sheets.signOut.title', 'Sign out?')}
      text={t('sheets.signOut.subtitle', 'Your money and positions stay yours. Sign in again at any time.')}
      buttons={[
        {
          label: t('sheets.signOut.cancel', 'Cancel'),
          onPress: () => void onClose(),
          testID: 'signOut.cancel',
        },
        {
          label: t('sheets.signOut.confirm', 'Sign out'),
          variant: 'danger',
          onPress: () => closeThenRun(onClose, onSignOut),
          testID: 'signOut.confirm',
        },
      ]}
      scrollRef={scrollRef}
      testID="signOut"
    />
  );
}
