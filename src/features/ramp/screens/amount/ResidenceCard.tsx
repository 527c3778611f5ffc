import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { BuyFlowAmountProps } from '../../buy/buyFlowTypes';
import { ChoiceCard } from './ChoiceCard';

type ResidenceCardProps = Pick<
  BuyFlowAmountProps,
  'isRegionStateRequired' | 'regionStateCode' | 'regionStateName' | 'onPressSelectRegionState'
>;

/** The state that the person lives in, where providers ask for it. */
export function ResidenceCard({
  isRegionStateRequired,
  regionStateCode,
  regionStateName,
  onPressSelectRegionState,
}: ResidenceCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  if (!isRegionStateRequired && !regionStateCode) return null;
  return (
    <ChoiceCard
      leading={<NativeIcon name="location-outline" size={responsiveSize(22)} color={colors.typography} />}
      title={regionStateName || regionStateCode || t('ramp.state.title', 'Select state')}
      subtitle={t('ramp.state.residence', 'Residence')}
      onPress={onPressSelectRegionState}
      testID="buy.ramp-state"
    />
  );
}
