import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { useCatalystPreference } from './useCatalystPreference';

/** The way back for somebody who has switched the catalysts off. */
export function CatalystsSwitch() {
  const { t } = useTranslation();
  const { isOffered, isEnabled, setEnabled } = useCatalystPreference();
  if (!isOffered || isEnabled) return null;
  return (
    <Button
      variant="secondary"
      size="small"
      leftIcon={{ name: 'pulse-outline' }}
      onPress={() => setEnabled(true)}
      testID="social.catalyst.enable"
    >
      {t('social.catalyst.enable', 'Show what moves the markets')}
    </Button>
  );
}
