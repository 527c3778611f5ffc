import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatMinutesAgo } from '@/core/markets/texts/timeTexts';
import { useMinute } from '@/core/markets/useMinute';
import type { SocialCatalyst } from '@/core/social/records/catalystRecords';
import { OutcomePicture } from '@/features/posts/card/OutcomePicture';
import { openScreen } from '@/frame/navigationGuard';
import { getPredictionDetailRoute } from '@/frame/routes/predictionRoutes';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { getCoverageLabel, getDirectionLabel } from './catalystTexts';
import { hasDiscussion, useCatalystActions } from './useCatalystActions';

interface CatalystCardProps {
  catalyst: SocialCatalyst;
  onHide: () => void;
  /** Switches all of them off. */
  onDisable: () => void;
}

/** One market, what moves it, and what people say about that. */
export function CatalystCard({ catalyst, onHide, onDisable }: CatalystCardProps) {
  const { t } = useTranslation();
  const now = useMinute();
  const { headline, summary, market, freshness } = catalyst;
  const { openDiscussion, addCounterSignal } = useCatalystActions(catalyst);
  const key = market.slug || market.conditionId;
  const context = [
    getDirectionLabel(catalyst),
    formatMinutesAgo(freshness.observedAt, now),
    getCoverageLabel(catalyst),
  ];
  return (
    <Surface padding="standard" style={styles.card} testID="social.catalyst.module">
      <View style={styles.heading}>
        <Text
          variant="caption"
          color="secondary"
          fontWeight="semiBold"
          accessibilityRole="header"
          style={styles.title}
        >
          {t('social.catalyst.title', 'Moving now')}
        </Text>
        <NativeMenu
          iconOnly
          variant="ghost"
          label={t('social.catalyst.options', 'Catalyst options')}
          actions={[
            { id: 'hide', title: t('social.catalyst.hide', 'Hide this one') },
            { id: 'disable', title: t('social.catalyst.disable', 'Don’t show these') },
          ]}
          onSelect={(id) => (id === 'hide' ? onHide() : onDisable())}
          triggerTestID="social.catalyst.options"
          style={styles.menu}
        />
      </View>
      <MotionPressable
        feedback="row"
        accessibilityRole={key ? 'button' : 'text'}
        accessibilityLabel={[headline, market.title, summary].filter(Boolean).join('. ')}
        onPress={key ? () => openScreen(getPredictionDetailRoute(key)) : undefined}
        testID="social.catalyst.market"
        style={styles.market}
      >
        <OutcomePicture source={market.imageUrl} size={40} />
        <View style={styles.texts}>
          <Text variant="body" fontWeight="bold">
            {headline}
          </Text>
          <Text variant="bodySmall">{market.title}</Text>
        </View>
      </MotionPressable>
      {summary && (
        <Text variant="bodySmall" color="secondary">
          {summary}
        </Text>
      )}
      <Text variant="caption" color="secondary">
        {context.filter(Boolean).join(' · ')}
      </Text>
      <View style={styles.actions}>
        {hasDiscussion(catalyst) && (
          <Action
            icon="chatbubbles-outline"
            label={t('social.catalyst.discuss', 'Discuss')}
            onPress={openDiscussion}
            testID="social.catalyst.discussion"
          />
        )}
        <Action
          icon="document-text-outline"
          label={t('social.catalyst.addCounterSignal', 'Add counter-signal')}
          onPress={addCounterSignal}
          testID="social.catalyst.counterSignal"
        />
      </View>
    </Surface>
  );
}

interface ActionProps {
  icon: string;
  label: string;
  onPress: () => void;
  testID: string;
}

function Action({ icon, label, onPress, testID }: ActionProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={4}
      onPress={onPress}
      testID={testID}
      style={styles.action}
    >
      <NativeIcon name={icon} size={sizes.iconSm} color={colors.primary} />
      <Text variant="caption" fontWeight="bold" color="primary">
        {label}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: theme.spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  // The room around the buttons is the card's own.
  menu: { marginVertical: -theme.spacing.md, marginEnd: -theme.spacing.md },
  market: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  texts: { flex: 1, minWidth: 0 },
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: theme.spacing.xl,
    marginVertical: -theme.spacing.sm,
  },
  action: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
  },
}));
