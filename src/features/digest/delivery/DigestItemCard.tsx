import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatSignedUsd, formatUsd } from '@/core/figures';
import { getSignTone } from '@/core/markets/texts/priceTexts';
import type { SocialDigestItem } from '@/core/social/records/digestRecords';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { useDigestAccountName } from '../useDigestAccountName';
import { isSafeSocialDigestRoute } from './isSafeSocialDigestRoute';

interface DigestItemCardProps {
  item: SocialDigestItem;
  /** `target` names what was opened. */
  onOpen: (route: string, item: SocialDigestItem, target: string) => void;
}

/** Nothing for a kind that this version does not know: title and detail say enough. */
function describeKind(kind: SocialDigestItem['kind'], t: Translate): { icon: string; label: string } | null {
  switch (kind) {
    case 'position':
      return { icon: 'briefcase-outline', label: t('digest.kind.position', 'Your position') };
    case 'followed_activity':
      return { icon: 'people-outline', label: t('digest.kind.followed', 'Somebody you follow') };
    case 'watched_market':
      return { icon: 'bookmark-outline', label: t('digest.kind.watched', 'A market you saved') };
    case 'daily_brief':
      return { icon: 'newspaper-outline', label: t('digest.kind.brief', 'Daily brief') };
    default:
      return null;
  }
}

function describeTarget(target: string, t: Translate): string {
  switch (target) {
    case 'market':
      return t('digest.open.market', 'Open market');
    case 'profile':
      return t('digest.open.profile', 'See profile');
    case 'portfolio':
      return t('digest.open.portfolio', 'Portfolio');
    case 'brief':
      return t('digest.open.brief', 'Read the brief');
    default:
      return t('digest.open.other', 'Open');
  }
}

/** One thing that a digest tells, and where it leads. */
export function DigestItemCard({ item, onOpen }: DigestItemCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { kind, title, detail, economics } = item;
  const about = describeKind(kind, t);
  // A newer backend may lead to what this app does not know.
  const actions = item.actions.filter(({ route }) => isSafeSocialDigestRoute(route));
  return (
    <View style={styles.card} testID={`social.digest.delivery.item.${kind}`}>
      {about && (
        <View style={styles.header}>
          <NativeIcon name={about.icon} size={16} color={colors.secondaryText} />
          <Text variant="caption" color="secondary" fontWeight="semiBold" style={styles.kind}>
            {about.label}
          </Text>
        </View>
      )}
      <View style={styles.texts}>
        <Text variant="body" fontWeight="bold">
          {title}
        </Text>
        {detail !== null && (
          <Text variant="bodySmall" color="secondary">
            {detail}
          </Text>
        )}
      </View>
      {economics && <Economics {...economics} />}
      {actions.length > 0 && (
        <View style={styles.actions}>
          {actions.map(({ target, route }) => (
            <MotionPressable
              key={route}
              accessibilityRole="button"
              accessibilityLabel={`${describeTarget(target, t)}: ${title}`}
              onPress={() => onOpen(route, item, target)}
              testID={`social.digest.delivery.open.${target}`}
              style={styles.action}
            >
              <Text variant="bodySmall" fontWeight="semiBold" style={{ color: colors.primary }}>
                {describeTarget(target, t)}
              </Text>
            </MotionPressable>
          ))}
        </View>
      )}
    </View>
  );
}

function Economics({ accountId, valueUsd, profitUsd }: NonNullable<SocialDigestItem['economics']>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const nameOf = useDigestAccountName();
  const tone = getSignTone(profitUsd);
  return (
    <View style={styles.economics} testID="social.digest.delivery.economics">
      <Figure label={nameOf(accountId)} value={formatUsd(valueUsd)} />
      <Figure
        label={t('digest.profit', 'Profit')}
        value={formatSignedUsd(profitUsd)}
        color={tone === 'neutral' ? undefined : colors[tone]}
      />
    </View>
  );
}

function Figure({ label, value, color }: { label: string; value: string; color?: string }) {
  return (
    <View style={styles.figure}>
      <Text variant="caption" color="secondary">
        {label}
      </Text>
      <Text variant="body" fontWeight="bold" style={[tabularFigures, color !== undefined && { color }]}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  header: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  kind: { flexShrink: 1 },
  texts: { gap: theme.spacing.xs },
  economics: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: theme.spacing.xxl,
    rowGap: theme.spacing.sm,
    padding: theme.spacing.md,
    borderRadius: theme.radius.md,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  figure: { gap: 2 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  action: {
    minHeight: theme.layout.controlMinHeight,
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
}));
