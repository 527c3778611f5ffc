import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { noteOwner } from '@/core/session/owner';
import { openMarketThesisComposer } from '@/frame/routes/thesisSessions';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface MarketThesisPromptProps {
  conditionId?: string;
  slug?: string;
  /** The prediction account whose position may be attached. */
  accountId?: string;
  title?: string;
  subtitle?: string;
  actionLabel?: string;
  /** Closes the sheet around it, which would cover the composer. */
  onNavigate?: () => Promise<unknown>;
}

/** Invites to write about a market. */
export function MarketThesisPrompt({
  conditionId,
  slug,
  accountId,
  onNavigate,
  ...texts
}: MarketThesisPromptProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const actionContext = t('social.auth.shareThesis', 'Share your market thesis');
  const { requireAuth } = useGuestGuard({ actionContext });
  if (!conditionId && !slug) return null;
  const {
    title = t('social.thesis.prompt.title', 'Have a view on this market?'),
    subtitle = t('social.thesis.prompt.line', 'Share evidence, reasoning, or context with traders.'),
    actionLabel = t('social.thesis.prompt.action', 'Share thesis'),
  } = texts;

  async function write(): Promise<void> {
    if (!requireAuth(actionContext)) return;
    const owner = noteOwner();
    // A sheet that refuses to close must not keep anybody from writing.
    await onNavigate?.().catch(() => undefined);
    if (owner.isCurrent()) openMarketThesisComposer({ conditionId, slug, accountId });
  }

  return (
    <MotionPressable
      tone="quiet"
      accessibilityRole="button"
      accessibilityLabel={t('social.thesis.prompt.spoken', '{{action}} on this market', {
        action: actionLabel,
      })}
      onPress={() => void write()}
      testID="social.thesis.marketPrompt"
      style={styles.row}
    >
      <View style={styles.tile}>
        <NativeIcon name="create-outline" size={20} color={colors.primary} />
      </View>
      <View style={styles.texts}>
        <Text variant="body" fontWeight="bold">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {subtitle}
        </Text>
      </View>
      <View style={styles.action}>
        <Text variant="caption" fontWeight="bold" style={{ color: colors.primary }}>
          {actionLabel}
        </Text>
        <NativeIcon name="chevron-forward" size={14} color={colors.primary} />
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: theme.semanticColors.separator.subtle,
  },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    backgroundColor: theme.colors.primarySoft,
  },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs / 2 },
  action: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs / 2 },
}));
