import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { shortWallet } from '@/core/social/names';
import type { SocialProfile } from '@/core/social/records/postRecords';
import { describeFollowers, describeFollowing } from '@/features/people/followTexts';
import { XIdentityBadge } from '@/features/people/XIdentityBadge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { LinkedAccountsActions } from './LinkedAccountsActions';
import { SocialSettingsPanel } from './SocialSettingsPanel';

/** What somebody says of themselves, and where else they are. The viewer's own profile is also set up here. */
export function SocialProfileAbout({ profile }: { profile: SocialProfile }) {
  const { t } = useTranslation();
  const { bio, followerCount, followingCount, linkedAccounts, walletAddress, viewerRelationship } = profile;
  const { x, discord, telegram } = linkedAccounts;
  return (
    <View style={styles.about} testID="social.profile.about">
      <Block title={t('social.profile.about.title', 'About')}>
        {bio ? (
          <Text variant="body">{bio}</Text>
        ) : (
          <Text variant="body" color="secondary">
            {t('social.profile.about.noBio', 'No bio yet.')}
          </Text>
        )}
        <Text variant="caption" color="secondary" fontWeight="semiBold">
          {`${describeFollowers(followerCount)} · ${describeFollowing(followingCount)}`}
        </Text>
      </Block>
      <Block title={t('social.profile.about.accounts', 'Connected accounts')}>
        {x && <XIdentityBadge username={x} interactive prefix="X" testID="social.profile.about.x" />}
        {discord && <LinkedAccountRow icon="logo-discord" label={`Discord · ${discord}`} />}
        {telegram && <LinkedAccountRow icon="paper-plane-outline" label={`Telegram · @${telegram}`} />}
        {!x && !discord && !telegram && (
          <Text variant="body" color="secondary">
            {t('social.profile.about.noAccounts', 'No connected social accounts.')}
          </Text>
        )}
        <IconLine icon="wallet-outline">
          <Text variant="body" color="secondary" testID="social.profile.about.wallet">
            {shortWallet(walletAddress)}
          </Text>
        </IconLine>
      </Block>
      {viewerRelationship.isSelf && (
        <>
          <Block title={t('social.profile.about.connect', 'Connect accounts')}>
            <LinkedAccountsActions xLinked={Boolean(x)} />
          </Block>
          <SocialSettingsPanel />
        </>
      )}
    </View>
  );
}

export function LinkedAccountRow({ icon, label }: { icon: string; label: string }) {
  return (
    <IconLine icon={icon}>
      <Text variant="body" fontWeight="semiBold" style={styles.shrinks}>
        {label}
      </Text>
    </IconLine>
  );
}

function IconLine({ icon, children }: { icon: string; children: ReactNode }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.line}>
      <NativeIcon name={icon} size={18} color={colors.secondaryText} />
      {children}
    </View>
  );
}

function Block({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.block}>
      <Text variant="h3" fontWeight="bold" accessibilityRole="header">
        {title}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  about: {
    gap: theme.spacing.xxl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.xl,
  },
  block: { gap: theme.spacing.sm, alignItems: 'flex-start' },
  line: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  shrinks: { flexShrink: 1 },
}));
