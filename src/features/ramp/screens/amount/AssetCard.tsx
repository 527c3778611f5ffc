import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { TokenImage } from '@/ui/display/TokenImage';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { BuyFlowAmountProps } from '../../buy/buyFlowTypes';
import { ChoiceCard } from './ChoiceCard';

type AssetCardProps = Pick<
  BuyFlowAmountProps,
  | 'selectedToken'
  | 'onPressSelectToken'
  | 'isTokenSelectionDisabled'
  | 'isTokenSelectionLoading'
  | 'tokenSelectionHint'
  | 'tokenSelectionError'
>;

/** What is bought. */
export function AssetCard({
  selectedToken,
  onPressSelectToken,
  isTokenSelectionDisabled,
  isTokenSelectionLoading,
  tokenSelectionHint,
  tokenSelectionError,
}: AssetCardProps) {
  const { t } = useTranslation();
  const title = t('ramp.asset.title', 'Asset');
  const subtitle = selectedToken
    ? [selectedToken.symbol, selectedToken.networkName].filter(Boolean).join(' · ')
    : tokenSelectionHint || t('ramp.asset.select', 'Select crypto');
  return (
    <View style={styles.asset}>
      <ChoiceCard
        leading={<AssetPicture token={selectedToken} isLoading={isTokenSelectionLoading} />}
        title={title}
        subtitle={subtitle}
        accessibilityLabel={`${title}, ${subtitle}`}
        onPress={onPressSelectToken}
        disabled={isTokenSelectionDisabled}
        hasChevron={!isTokenSelectionDisabled && !isTokenSelectionLoading}
        testID="buy.asset"
      />
      {tokenSelectionError ? (
        <AlertText variant="caption" color="error">
          {tokenSelectionError}
        </AlertText>
      ) : null}
    </View>
  );
}

function AssetPicture({
  token,
  isLoading,
}: {
  token: BuyFlowAmountProps['selectedToken'];
  isLoading: boolean;
}) {
  const { colors } = useUnistyles().theme;
  if (token) {
    return <TokenImage symbol={token.symbol} logoURI={token.logoURI} chainID={token.chainId} size={42} />;
  }
  return isLoading ? (
    <ActivityIndicator accessibilityRole="progressbar" color={colors.secondaryText} />
  ) : (
    <NativeIcon name="add" size={responsiveSize(24)} color={colors.typography} />
  );
}

const styles = StyleSheet.create((theme) => ({ asset: { gap: theme.spacing.xs } }));
