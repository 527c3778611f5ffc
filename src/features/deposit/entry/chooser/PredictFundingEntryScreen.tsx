import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatCashOutUsd } from '@/features/transfers/cashOut/formatCashOutUsd';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { BackgroundGradient } from '@/ui/layout/BackgroundGradient';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { openDepositFlow } from '../fundingRoutes';
import { useSpendableCash } from '../useSpendableCash';
import { MoneyInOption } from './MoneyInOption';

const ID = 'predict-funding.entry';

export interface PredictFundingEntryScreenProps {
  onClose: () => void;
  /** Without it, cash can't be moved between accounts from here. */
  onMoveBetweenAccounts?: () => void;
}

/** How much cash there is, and the ways to add more. */
export function PredictFundingEntryScreen({
  onClose,
  onMoveBetweenAccounts,
}: PredictFundingEntryScreenProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const cash = useSpendableCash();
  const depositCrypto = () =>
    runGuarded(DOUBLE_TAP_MS, () => openDepositFlow({ destination: 'polymarket', method: 'transfer' }));
  return (
    <BackgroundGradient testID={`${ID}.background`}>
      <ScreenWrapper atmosphere={false} style={styles.screen} testID={`${ID}.screen`}>
        <View style={styles.header}>
          <View style={styles.corner} />
          <Text variant="h3" fontWeight="bold" align="center" accessibilityRole="header" style={styles.title}>
            {t('deposit.add.title', 'Add funds')}
          </Text>
          <MotionPressable
            accessibilityRole="button"
            accessibilityLabel={t('common.close', 'Close')}
            onPress={onClose}
            style={styles.corner}
            testID={`${ID}.close`}
          >
            <NativeIcon name="close" size={sizes.iconLg} color={colors.typography} />
          </MotionPressable>
        </View>
        <ScrollView contentContainerStyle={styles.content} showsVerticalScrollIndicator={false}>
          <Text variant="bodySmall" color="secondary" testID={`${ID}.intro`}>
            {cash.isLoading || cash.isUnknown
              ? t('deposit.add.intro', 'Add to Cash. New funds are available after settlement.')
              : t(
                  'deposit.add.introWithCash',
                  'Add to Cash · {{amount}} available now. New funds are available after settlement.',
                  { amount: formatCashOutUsd(cash.total) },
                )}
          </Text>
          <MoneyInOption
            icon="qr-code-outline"
            title={t('deposit.add.crypto', 'Deposit crypto')}
            description={t(
              'deposit.add.cryptoHint',
              'From another wallet or exchange. Available after settlement.',
            )}
            onPress={depositCrypto}
            testID={`${ID}.deposit-crypto`}
          />
          {onMoveBetweenAccounts && (
            <MoneyInOption
              icon="swap-horizontal-outline"
              title={t('deposit.add.transfer', 'Transfer between accounts')}
              description={t('deposit.add.transferHint', 'To a linked account')}
              onPress={onMoveBetweenAccounts}
              testID={`${ID}.move-between-accounts`}
            />
          )}
        </ScrollView>
      </ScreenWrapper>
    </BackgroundGradient>
  );
}

const styles = StyleSheet.create((theme) => ({
  /** The gradient behind it shows through. */
  screen: { backgroundColor: 'transparent' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    paddingVertical: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
  },
  corner: {
    width: theme.layout.controlMinHeight,
    height: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flex: 1 },
  content: {
    gap: theme.layout.cardStackGap,
    paddingHorizontal: theme.layout.pageGutter,
    paddingBottom: theme.spacing.xxl,
  },
}));
