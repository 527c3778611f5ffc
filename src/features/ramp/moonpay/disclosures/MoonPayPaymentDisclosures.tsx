/*
 * Shows the notices that a quote names as one card, each with its title, its text and links that
 * open when pressed. The references are looked up among the approved notices, and the wording
 * comes from there, not from the quote. Unknown ones are left out here without a word; it is
 * findQuoteFault that refuses a quote naming one.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openLink } from '@/platform/links';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import {
  type DisclosureReference,
  type MoonPayPaymentDisclosure,
  resolveMoonPayPaymentDisclosures,
} from './paymentDisclosures';

/** What the provider wants read before the payment. */
export function MoonPayPaymentDisclosures({ disclosures }: { disclosures: readonly DisclosureReference[] }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // Repeated references have been merged by id and version. The rows below are keyed by id alone,
  // which is unique as long as the approved list has one version of each notice.
  const { supported } = resolveMoonPayPaymentDisclosures(disclosures);
  if (supported.length === 0) return null;
  return (
    <View accessibilityRole="summary" style={styles.card} testID="buy.moonpay-payment-disclosures">
      <View style={styles.header}>
        <View style={styles.badge}>
          <NativeIcon name="shield-checkmark" size={18} color={colors.warning} />
        </View>
        <View style={styles.titles}>
          <Text variant="body" fontWeight="semiBold">
            {t('ramp.moonpay.disclosures.title', 'Required before payment')}
          </Text>
          <Text variant="caption" color="secondary">
            {t('ramp.moonpay.disclosures.subtitle', 'MoonPay disclosure for your region and asset')}
          </Text>
        </View>
      </View>
      {supported.map((disclosure, place) => (
        <Disclosure key={disclosure.id} disclosure={disclosure} isFirst={place === 0} />
      ))}
    </View>
  );
}

/**
 * A line is drawn above each notice but the first, so a single notice has none. The "warning"
 * emphasis only adds a bar at the side; the text looks the same.
 */
function Disclosure({ disclosure, isFirst }: { disclosure: MoonPayPaymentDisclosure; isFirst: boolean }) {
  // The segments sit inside one Text, so links run on within the sentence, and each segment brings
  // its own spaces, as " and " does. A link is keyed by its text, so two links in one notice must
  // not read the same.
  const { id, emphasis, title, segments } = disclosure;
  return (
    <View style={!isFirst && styles.divided} testID={`buy.moonpay-disclosure.${id}`}>
      <View style={emphasis === 'warning' && styles.warning}>
        <Text variant="caption" color="primary" fontWeight="semiBold">
          {title}
        </Text>
        <Text variant="caption" color="secondary" selectable>
          {segments.map(({ text, href }) =>
            href ? (
              <Text
                key={text}
                variant="caption"
                underline
                accessibilityRole="link"
                onPress={() => void openLink(href)}
                style={styles.link}
              >
                {text}
              </Text>
            ) : (
              text
            ),
          )}
        </Text>
      </View>
    </View>
  );
}

/**
 * The warning bar uses start rather than left, so it changes sides in right-to-left languages.
 */
const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  badge: {
    width: 36,
    height: 36,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.colors.warningSoft,
  },
  titles: { flex: 1 },
  divided: {
    paddingTop: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  warning: {
    paddingStart: theme.spacing.md,
    borderStartWidth: 3,
    borderStartColor: theme.colors.warning,
  },
  link: { color: theme.semanticColors.accent.action },
}));
