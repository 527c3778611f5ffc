import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openScreen } from '@/frame/navigationGuard';
import { Badge } from '@/ui/badge/Badge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { CrossVenueCluster, CrossVenueMarketLink } from '../clusterRecords';
import { getCrossVenueHyperliquidRoute, getCrossVenuePolymarketRoute } from '../clusterRoutes';
import { hasSameRules, isVerifiedMatch, maySettleDifferently } from './comparisonTexts';
import { MarketLinkCard } from './MarketLinkCard';
import { VenueCard } from './VenueCard';

function open(route: string | null): void {
  if (route) openScreen(route);
}

/** The two venues of a match, and where their rules part. */
export function CrossVenueClusterContent({ cluster }: { cluster: CrossVenueCluster }) {
  const { t } = useTranslation();
  const { polymarket, hyperliquid, marketLinks } = cluster;
  const polymarketRoute = getCrossVenuePolymarketRoute(polymarket);
  const hyperliquidRoute = getCrossVenueHyperliquidRoute(hyperliquid);
  return (
    <ScrollView showsVerticalScrollIndicator={false} testID="cross-venue.detail">
      <View style={styles.page}>
        <Hero cluster={cluster} />
        {maySettleDifferently(cluster) && <SettlementWarning />}
        <View style={styles.stack}>
          <VenueCard
            platform="polymarket"
            title={polymarket.title}
            actionLabel={t('prediction.crossVenue.openPolymarket', 'View Polymarket market')}
            disabled={!polymarketRoute}
            onPress={() => open(polymarketRoute)}
          />
          <VenueCard
            platform="hyperliquid"
            title={hyperliquid.title}
            actionLabel={t('prediction.crossVenue.openHyperliquid', 'View Hyperliquid market')}
            disabled={!hyperliquidRoute}
            onPress={() => open(hyperliquidRoute)}
          />
        </View>
        <LinkSection
          title={t('prediction.crossVenue.sections.check', 'Check before you trade')}
          links={marketLinks.filter((link) => !hasSameRules(link))}
        />
        <LinkSection
          title={t('prediction.crossVenue.sections.same', 'The same on both venues')}
          links={marketLinks.filter(hasSameRules)}
        />
      </View>
    </ScrollView>
  );
}

function Hero({ cluster }: { cluster: CrossVenueCluster }) {
  const { t } = useTranslation();
  return (
    <View style={styles.hero}>
      <View style={styles.eyebrow}>
        <Text variant="caption" color="secondary" fontWeight="semiBold">
          {cluster.relation === 'same_event'
            ? t('prediction.crossVenue.sameEvent', 'Same event')
            : t('prediction.crossVenue.relatedEvent', 'Related event')}
        </Text>
        {isVerifiedMatch(cluster) && (
          <Badge text={t('prediction.crossVenue.verified', 'Verified match')} variant="success" />
        )}
      </View>
      <Text variant="heading" fontWeight="bold" accessibilityRole="header">
        {cluster.title}
      </Text>
    </View>
  );
}

function SettlementWarning() {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View
      style={[styles.warning, { backgroundColor: withAlpha(colors.warning, 0.12) }]}
      testID="cross-venue.warning"
    >
      <NativeIcon name="warning-outline" size={sizes.iconMd} color={colors.warning} />
      <View style={styles.warningTexts}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {t('prediction.crossVenue.warning.title', 'These markets may settle differently')}
        </Text>
        <Text variant="caption" color="secondary">
          {t(
            'prediction.crossVenue.warning.text',
            'Each venue follows its own rules. The same pick can win on one and lose on the other.',
          )}
        </Text>
      </View>
    </View>
  );
}

function LinkSection({ title, links }: { title: string; links: readonly CrossVenueMarketLink[] }) {
  if (links.length === 0) return null;
  return (
    <View style={[styles.stack, styles.section]}>
      <Text variant="h3" accessibilityRole="header">
        {title}
      </Text>
      {links.map((link) => (
        <MarketLinkCard key={`${link.hyperliquidMarketId}/${link.polymarketMarketId}`} link={link} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: {
    gap: theme.spacing.lg,
    paddingTop: theme.spacing.md,
    paddingBottom: theme.layout.sectionGap,
    paddingHorizontal: theme.layout.pageGutter,
  },
  hero: { gap: theme.spacing.sm },
  eyebrow: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  warning: {
    flexDirection: 'row',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
  },
  warningTexts: { flex: 1, gap: theme.spacing.xs },
  stack: { gap: theme.layout.cardStackGap },
  section: { marginTop: theme.spacing.sm },
}));
