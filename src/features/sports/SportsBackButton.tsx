import { RoundBackButton } from '@/frame/headers/smooth/RoundBackButton';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { useTranslation } from '@/ui/language';

/** The way back from a sports screen, or to the sports tab when none is behind it. */
export function SportsBackButton({ testID }: { testID: string }) {
  const { t } = useTranslation();
  return (
    <RoundBackButton
      label={t('sports.common.goBack', 'Go back')}
      home={GLOBAL_DESTINATION_ROUTES.sports}
      testID={testID}
    />
  );
}
