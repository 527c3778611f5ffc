import { goBack } from '@/frame/goBack';
import { SettingsStackScreen } from '../SettingsStackScreen';
import { LanguagePickerScreenContent } from './LanguagePicker';

export function SettingsLanguageScreen() {
  return (
    // Whoever chose a language that they can't read finds this page by its one name.
    <SettingsStackScreen title="Language" scrollEnabled={false} testID="settings.language">
      <LanguagePickerScreenContent onClose={() => goBack('/settings')} />
    </SettingsStackScreen>
  );
}
