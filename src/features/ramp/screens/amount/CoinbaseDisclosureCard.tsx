import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { CoinbaseDisclosure } from '../../buy/buyFlowTypes';
import { BuyFlowSurface } from '../stage/BuyFlowSurface';

/** Coinbase's limits, and its terms to agree to. */
export function CoinbaseDisclosureCard({ disclosure }: { disclosure: CoinbaseDisclosure }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { isLoading, limitLines, blockingMessage, errorMessage, termsAccepted } = disclosure;
  const hasStatus = isLoading || limitLines.length > 0 || blockingMessage || errorMessage;
  const terms = t(
    'ramp.coinbase.terms',
    'I agree to the Coinbase Guest Checkout Terms, User Agreement, and Privacy Policy.',
  );
  return (
    <BuyFlowSurface
      intensity={38}
      style={[styles.card, blockingMessage ? styles.warning : null]}
      testID="buy.coinbase-disclosure"
    >
      {hasStatus ? (
        <View style={styles.status}>
          {isLoading && (
            <View style={styles.loading}>
              <ActivityIndicator size="small" color={colors.secondaryText} />
              <Text variant="caption" color="secondary">
                {t('ramp.coinbase.checking', 'Checking Coinbase availability')}
              </Text>
            </View>
          )}
          {limitLines.map((line) => (
            <Text key={line} variant="caption" color="secondary">
              {line}
            </Text>
          ))}
          <Problem text={blockingMessage} />
          <Problem text={errorMessage} />
        </View>
      ) : null}
      <MotionPressable
        feedback="row"
        accessibilityRole="checkbox"
        accessibilityLabel={terms}
        accessibilityState={{ checked: termsAccepted }}
        onPress={disclosure.onToggleTermsAccepted}
        style={styles.terms}
        testID="buy.coinbase-terms"
      >
        <View style={[styles.box, termsAccepted && styles.ticked]}>
          {termsAccepted && (
            <NativeIcon name="checkmark" size={responsiveSize(16)} color={colors.primaryContent} />
          )}
        </View>
        <Text variant="caption" style={styles.text}>
          {terms}
        </Text>
      </MotionPressable>
    </BuyFlowSurface>
  );
}

function Problem({ text }: { text?: string }) {
  if (!text) return null;
  return (
    <AlertText variant="caption" color="error">
      {text}
    </AlertText>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { paddingHorizontal: theme.spacing.md },
  warning: { borderColor: theme.colors.warning },
  status: { gap: theme.spacing.xs, paddingTop: theme.spacing.md },
  loading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  terms: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.controlMinHeight,
    paddingVertical: theme.spacing.sm,
  },
  box: {
    width: responsiveSize(22),
    height: responsiveSize(22),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.xs,
    borderWidth: 1.5,
    borderColor: theme.colors.secondaryText,
  },
  ticked: { borderColor: theme.colors.primary, backgroundColor: theme.colors.primary },
  text: { flex: 1 },
}));
