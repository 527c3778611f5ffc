import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { panelStyles } from './panelStyles';
import { formatReferralCodeDisplay } from './seasonFormat';

interface SeasonReferralPanelProps {
  /** Empty until it is known. */
  referralCode: string;
  /** Given when it could not be read. */
  onRetry?: () => void;
  onCopyCode: () => void;
  onShareInvite: () => void;
  onOpenReferrals: () => void;
}

/** The person's own code, and the ways to pass it on. */
export function SeasonReferralPanel({
  referralCode,
  onRetry,
  onCopyCode,
  onShareInvite,
  onOpenReferrals,
}: SeasonReferralPanelProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={[panelStyles.panel, styles.panel]} testID="season.referral">
      <View style={styles.copy}>
        <Text variant="body" fontWeight="bold" accessibilityRole="header">
          {t('engagement.season.referral.title', 'Invite friends')}
        </Text>
        <Text variant="caption" color="secondary">
          {t('engagement.season.referral.description', 'You earn a part of the fees on what they trade.')}
        </Text>
      </View>
      {onRetry ? (
        <RetryNotice
          message={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')}
          onRetry={onRetry}
          testID="season.referral.failed"
        />
      ) : (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={t('engagement.season.referral.copy', 'Copy your code, {{code}}', {
            code: referralCode,
          })}
          onPress={onCopyCode}
          style={styles.code}
          testID="season.referral.code"
        >
          <Text variant="body" fontWeight="bold" numberOfLines={1} style={styles.codeText}>
            {referralCode ? formatReferralCodeDisplay(referralCode) : '—'}
          </Text>
          <NativeIcon name="copy-outline" size={responsiveSize(18)} color={colors.primaryContent} />
        </MotionPressable>
      )}
      <Button variant="secondary" onPress={onShareInvite} testID="season.referral.invite">
        {t('engagement.season.referral.invite', 'Share your link')}
      </Button>
      <MotionPressable
        accessibilityRole="button"
        onPress={onOpenReferrals}
        style={styles.entry}
        testID="season.referral.open"
      >
        <View style={panelStyles.tile}>
          <NativeIcon
            family="MaterialCommunityIcons"
            name="account-multiple-outline"
            size={responsiveSize(20)}
            color={colors.primary}
          />
        </View>
        <View style={panelStyles.copy}>
          <Text variant="bodySmall" fontWeight="bold">
            {t('engagement.season.referral.entry', 'Your referrals')}
          </Text>
          <Text variant="caption" color="secondary">
            {t('engagement.season.referral.entryHint', 'Who joined, and what it earns you')}
          </Text>
        </View>
        <NativeIcon name="chevron-forward" size={responsiveSize(16)} color={colors.secondaryText} />
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { gap: theme.spacing.md, padding: theme.layout.cardPadding },
  copy: { gap: 2 },
  code: {
    minHeight: theme.layout.controlMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.colors.primary,
  },
  codeText: { flexShrink: 1, color: theme.colors.primaryContent },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingTop: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
}));
