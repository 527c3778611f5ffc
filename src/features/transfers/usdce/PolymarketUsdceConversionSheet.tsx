import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { groupDigits } from '@/core/figures';
import { formatSixDecimals } from '@/core/trading/cash/balanceAmounts';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { type Translate, useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { formatUsdce } from './legacyUsdce';
import { type ConversionStep, useUsdceConversion } from './useUsdceConversion';

/** Turns the USDC.e that a trading wallet still holds into pUSD, the cash that trades. */
export function PolymarketUsdceConversionSheet({
  amountRaw,
  onClose,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.CONVERT_USDCE>) {
  const { t } = useTranslation();
  const paddingBottom = useBottomSafeArea() + useUnistyles().theme.spacing.lg;
  const { step, failure, convert } = useUsdceConversion(amountRaw);
  const amount = groupDigits(formatSixDecimals(amountRaw));
  const { title, text, icon, tone } = describe(step, formatUsdce(amountRaw), failure, t);
  const isBusy = step === 'converting' || step === 'checking';
  const canConvert = step === 'review' || step === 'failed' || isBusy;
  return (
    <View style={[styles.screen, { paddingBottom }]}>
      <SheetHeader
        title={t('prediction.usdce.title', 'Convert USDC.e')}
        onClose={onClose}
        testID="prediction.usdce.header"
      />
      <ScrollView ref={scrollRef} contentContainerStyle={styles.body}>
        <Mark icon={icon} tone={tone} />
        <View accessibilityLiveRegion="polite" style={styles.texts} testID={`prediction.usdce.${step}`}>
          <Text variant="title" fontWeight="bold" align="center">
            {title}
          </Text>
          <Text variant="body" color="secondary" align="center">
            {text}
          </Text>
        </View>
        <Surface padding="standard" style={styles.rows}>
          <Row label={t('prediction.usdce.pay', 'You convert')} value={`${amount} USDC.e`} />
          <Row label={t('prediction.usdce.get', 'You get')} value={`${amount} pUSD`} />
          <Row label={t('prediction.usdce.fee', 'Fee')} value={t('prediction.usdce.noFee', 'None')} />
        </Surface>
      </ScrollView>
      {canConvert ? (
        <Button loading={isBusy} onPress={convert} style={styles.action} testID="prediction.usdce.convert">
          {step === 'failed'
            ? t('prediction.discovery.empty.retry', 'Try again')
            : t('prediction.usdce.convert', 'Convert {{amount}} USDC.e', { amount })}
        </Button>
      ) : (
        <Button onPress={onClose} style={styles.action} testID="prediction.usdce.done">
          {t('common.done', 'Done')}
        </Button>
      )}
    </View>
  );
}

type Tone = 'primary' | 'up' | 'warning';

function describe(step: ConversionStep, amount: string, failure: string, t: Translate) {
  const look = (icon: string, tone: Tone, title: string, text: string) => ({ icon, tone, title, text });
  switch (step) {
    case 'converted':
      return look(
        'checkmark',
        'up',
        t('prediction.usdce.converted', '{{amount}} is ready to trade', { amount: `$${amount}` }),
        t('prediction.usdce.convertedText', 'It was added to your cash.'),
      );
    case 'checking':
      return look(
        'time-outline',
        'primary',
        t('prediction.usdce.checkingTitle', 'Still working on it'),
        t('prediction.usdce.checkingText', 'The answer got lost on its way. We’re looking at your balance.'),
      );
    case 'unconfirmed':
      return look(
        'time-outline',
        'warning',
        t('prediction.usdce.unconfirmedTitle', 'Not confirmed yet'),
        t(
          'prediction.usdce.unconfirmedText',
          'Your money is safe. It shows in your cash as soon as the network has confirmed it.',
        ),
      );
    case 'failed':
      return look(
        'alert',
        'warning',
        t('prediction.usdce.failedTitle', 'Nothing was converted'),
        failure || t('prediction.usdce.failedText', 'Your USDC.e is where it was. Please try again.'),
      );
    default:
      return look(
        'swap-horizontal',
        'primary',
        t('prediction.usdce.reviewTitle', 'Same dollars, now tradeable'),
        t(
          'prediction.usdce.reviewText',
          'Markets used to pay in USDC.e. They now take pUSD, which is worth the same. It stays in your wallet.',
        ),
      );
  }
}

function Mark({ icon, tone }: { icon: string; tone: Tone }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={[styles.mark, { backgroundColor: withAlpha(colors[tone], 0.14) }]}>
      <NativeIcon name={icon} size={responsiveSize(36)} color={colors[tone]} />
    </View>
  );
}

function Row({ label, value }: { label: string; value: string }) {
  return (
    <View style={styles.row}>
      <Text variant="bodySmall" color="secondary">
        {label}
      </Text>
      <Text variant="bodySmall" fontWeight="semiBold" style={styles.value}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  screen: { flex: 1 },
  body: {
    flexGrow: 1,
    justifyContent: 'center',
    gap: theme.spacing.xxl,
    padding: theme.layout.pageGutter,
  },
  action: { marginHorizontal: theme.layout.pageGutter },
  mark: {
    alignSelf: 'center',
    width: responsiveSize(80),
    height: responsiveSize(80),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
  texts: { gap: theme.spacing.sm },
  rows: { gap: theme.spacing.md },
  row: { flexDirection: 'row', justifyContent: 'space-between', gap: theme.spacing.md },
  value: { flexShrink: 1, textAlign: 'right' },
}));
