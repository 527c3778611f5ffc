import { useLocalSearchParams } from 'expo-router';
import { RoundBackButton } from '@/frame/headers/smooth/RoundBackButton';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { PREDICTION_SECTION_DEFAULT_ROUTE } from '@/frame/routes/predictionSections';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { CrossVenueClusterScreen } from './CrossVenueClusterScreen';

/** Compares an event that both Polymarket and Hyperliquid list. */
export function CrossVenueClusterRoute() {
  const { t } = useTranslation();
  const { clusterId } = useLocalSearchParams<{ clusterId?: RouteParam }>();
  return (
    <ScreenWrapper>
      <SmoothScreenHeader
        mode="detail"
        surface="transparent"
        title={t('prediction.crossVenue.title', 'Compare venues')}
        leftSlot={
          <RoundBackButton
            label={t('prediction.crossVenue.back', 'Go back')}
            home={PREDICTION_SECTION_DEFAULT_ROUTE}
            testID="cross-venue.back"
          />
        }
      />
      <CrossVenueClusterScreen clusterId={firstParam(clusterId)} />
    </ScreenWrapper>
  );
}
