import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openCashOut } from '@/features/transfers/entry/cashOutRoutes';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { openPositions } from '@/frame/openPositions';
import { openSupport } from '@/frame/routes/openSupport';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { SettingsPage } from '../kit/SettingsPage';
import { useStopTrading } from './useStopTrading';

/** Where somebody turns off new Polymarket trades, and finds their way out once they have. */
export function StopTradingScreen() {
  const { t } = useTranslation();
  const { isExcluded, isLoading, error, canStart, confirm } = useStopTrading();
  return (
    <SettingsPage title="">
      <View style={styles.page} testID="self-exclusion.screen">
        <View style={styles.intro}>
          <Text variant="overline" color="secondary" transform="uppercase">
            {t('selfExclusion.eyebrow', 'Trading controls')}
          </Text>
          <Text
            variant="title"
            fontWeight="bold"
            accessibilityRole="header"
            testID={isExcluded ? 'self-exclusion.active' : undefined}
          >
            {isExcluded
              ? t('selfExclusion.activeHeading', 'Polymarket trading is off')
              : t('selfExclusion.heading', 'Stop Polymarket trading.')}
          </Text>
          <Text variant="body" color="secondary">
            {isExcluded
              ? t(
                  'selfExclusion.activeBody',
                  'New Polymarket trades are turned off in Nuvra. Your funds stay accessible.',
                )
              : t('selfExclusion.intro', 'Turn off new trades in Nuvra.\nYour funds stay accessible.')}
          </Text>
        </View>

        <View style={styles.group}>
          <Fact
            icon="pause-circle-outline"
            title={t('selfExclusion.purchases', 'New purchases')}
            text={
              isExcluded
                ? t('selfExclusion.purchasesOff', 'Turned off')
                : t('selfExclusion.purchasesPending', 'Will be turned off')
            }
          />
          <View style={styles.hairline} />
          <Fact
            icon="wallet-outline"
            title={t('selfExclusion.recovery', 'Sell, claim & withdraw')}
            text={t('selfExclusion.recoveryAvailable', 'Still available')}
          />
        </View>

        {!isExcluded && (
          <Button
            size="large"
            loading={isLoading}
            disabled={!canStart}
            onPress={() => void confirm()}
            testID="self-exclusion.start"
          >
            {t('selfExclusion.confirmAction', 'Turn off new trades')}
          </Button>
        )}
        {error ? (
          <AlertText variant="bodySmall" color="error" testID="self-exclusion.error">
            {error}
          </AlertText>
        ) : null}

        <View style={styles.account}>
          <Text variant="overline" color="secondary" transform="uppercase" accessibilityRole="header">
            {t('selfExclusion.account', 'Your account')}
          </Text>
          <View style={[styles.group, styles.bordered]}>
            <LinkRow
              icon="pie-chart-outline"
              label={t('selfExclusion.positions', 'Existing positions')}
              onPress={openPositions}
              testID="self-exclusion.positions"
            />
            <View style={styles.hairline} />
            <LinkRow
              icon="wallet-outline"
              label={t('selfExclusion.funds', 'Withdraw to bank')}
              onPress={() => runGuarded(DOUBLE_TAP_MS, openCashOut)}
              testID="self-exclusion.funds"
            />
            <View style={styles.hairline} />
            <LinkRow
              icon="chatbubble-outline"
              label={t('selfExclusion.support', 'Get help leaving Nuvra')}
              onPress={openSupport}
              testID="self-exclusion.support"
            />
          </View>
        </View>
      </View>
    </SettingsPage>
  );
}

interface FactProps {
  icon: string;
  title: string;
  text: string;
}

function Fact({ icon, title, text }: FactProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.row}>
      <NativeIcon name={icon} size={sizes.iconLg} color={colors.typography} />
      <View style={styles.texts}>
        <Text variant="body" fontWeight="medium">
          {title}
        </Text>
        <Text variant="bodySmall" color="secondary">
          {text}
        </Text>
      </View>
    </View>
  );
}

interface LinkRowProps {
  icon: string;
  label: string;
  onPress: () => void;
  testID: string;
}

function LinkRow({ icon, label, onPress, testID }: LinkRowProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={styles.row}
      testID={testID}
    >
      <NativeIcon name={icon} size={sizes.iconMd} color={colors.typography} />
      <Text variant="body" fontWeight="medium" style={styles.texts}>
        {label}
      </Text>
      <NativeIcon name="chevron-forward" size={sizes.iconMd} color={colors.tertiaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: theme.spacing.xxl, paddingTop: theme.spacing.lg },
  intro: { gap: theme.spacing.sm },
  account: { gap: theme.spacing.md },
  group: {
    borderRadius: theme.layout.groupRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  bordered: { borderWidth: theme.border.width, borderColor: theme.border.color },
  hairline: {
    height: StyleSheet.hairlineWidth,
    marginHorizontal: theme.layout.cardPadding,
    backgroundColor: theme.border.color,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingHorizontal: theme.layout.cardPadding,
    paddingVertical: theme.spacing.md,
  },
  texts: { flex: 1, minWidth: 0 },
}));
