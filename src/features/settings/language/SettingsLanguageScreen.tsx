import { goBack } from '@/frame/goBack';
import { SettingsPage } from '../kit/SettingsPage';
import { LanguagePickerScreenContent } from './LanguagePicker';

export function SettingsLanguageScreen() {
  return (
    // Whoever chose a language that they can't read finds this page by its one name.
    <SettingsPage title="Language" scrollEnabled={false} testID="settings.language">
      <LanguagePickerScreenContent onClose={() => goBack('/settings')} />
    </SettingsPage>
  );
}
