import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { useArtifactClock } from '../artifactClock';
import { ArtifactThumbnail } from './ArtifactThumbnail';
import { getAssistantArtifactFreshness } from './freshness';

interface FreshnessLabelProps {
  observedAt: string;
  /** For data that nothing keeps up to date: it never reads "Live". */
  snapshotOnly?: boolean;
}

export function FreshnessLabel({ observedAt, snapshotOnly = false }: FreshnessLabelProps) {
  const { t } = useTranslation();
  const { state, label } = getAssistantArtifactFreshness(observedAt, useArtifactClock());
  const isLive = state === 'live' && !snapshotOnly;
  return (
    <View style={styles.freshness}>
      <View style={[styles.dot, isLive && styles.liveDot]} />
      <Text variant="caption" color="secondary" fontWeight={isLive ? 'semiBold' : undefined}>
        {state === 'live' && snapshotOnly ? t('assistant.card.now', 'Snapshot · now') : label}
      </Text>
    </View>
  );
}

interface CardHeaderProps extends FreshnessLabelProps {
  /** What kind of card this is. */
  eyebrow: string;
  title: string;
  detail?: string;
  imageUrl?: string | null;
  onOpen?: () => void;
}

export function CardHeader({ eyebrow, title, detail, imageUrl, onOpen, ...freshness }: CardHeaderProps) {
  const { t } = useTranslation();
  const { text } = useUnistyles().theme.semanticColors;
  return (
    <View style={styles.header}>
      <ArtifactThumbnail imageUrl={imageUrl} title={title} />
      <View style={styles.texts}>
        <View style={styles.meta}>
          <Text variant="caption" color="secondary" transform="uppercase">
            {eyebrow}
          </Text>
          <FreshnessLabel {...freshness} />
        </View>
        <Text variant="body" fontWeight="semiBold" fontSize={16} lineHeight={20} color="primary">
          {title}
        </Text>
        {detail ? (
          <Text variant="bodySmall" color="secondary">
            {detail}
          </Text>
        ) : null}
      </View>
      {onOpen && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('assistant.card.open', 'Open {{title}}', { title })}
          accessibilityHint={t('assistant.card.openHint', 'Opens the full Nuvra product view')}
          hitSlop={8}
          onPress={onOpen}
          style={styles.open}
          testID="assistant.card.open"
        >
          <NativeIcon sf="chevron.right" name="chevron-forward" size={15} color={text.secondary} />
        </MotionPressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { flexDirection: 'row', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  meta: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: theme.spacing.sm },
  freshness: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.colors.secondaryText },
  liveDot: { backgroundColor: theme.colors.up },
  open: {
    width: 28,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    marginRight: -theme.spacing.sm,
  },
}));
