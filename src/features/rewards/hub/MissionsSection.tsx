import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ListEnd } from '@/ui/lists/ListEnd';
import { Text } from '@/ui/text/Text';
import type { SeasonXpCampaign } from '../season/campaigns';
import { EmptyPanel } from './EmptyPanel';
import { HubSectionHeader } from './HubSectionHeader';
import { MissionCard } from './MissionCard';
import type { MissionGroup } from './seasonFormat';

interface MissionsSectionProps {
  missionGroups: readonly MissionGroup[];
  openCampaignCount: number;
  isLoading: boolean;
  /** Given when they could not be read. */
  onRetry?: () => void;
  onCampaignPress: (campaign: SeasonXpCampaign) => void;
}

/** The season's missions, by what they are about. */
export function MissionsSection({
  missionGroups,
  openCampaignCount,
  isLoading,
  onRetry,
  onCampaignPress,
}: MissionsSectionProps) {
  const { t } = useTranslation();
  return (
    <View style={styles.section} testID="season.missions">
      <HubSectionHeader
        title={t('engagement.season.missions.title', 'Missions')}
        trailingText={
          isLoading
            ? t('engagement.season.missions.syncing', 'Syncing…')
            : onRetry
              ? undefined
              : t('engagement.season.missions.openCount', {
                  count: openCampaignCount,
                  defaultValue_one: '{{count}} open',
                  defaultValue_other: '{{count}} open',
                })
        }
      />
      {missionGroups.length > 0 ? (
        <View style={styles.groups}>
          {missionGroups.map((group) => (
            <MissionGroupSection key={group.key} group={group} onCampaignPress={onCampaignPress} />
          ))}
        </View>
      ) : isLoading || onRetry ? (
        <ListEnd
          state={isLoading ? 'loading' : 'failed'}
          message={t('missions.failed', 'The missions didn’t load.')}
          onRetry={onRetry}
          testID="season.missions.failed"
        />
      ) : (
        <EmptyPanel
          icon="rocket-launch-outline"
          title={t('engagement.season.missions.emptyTitle', 'No missions right now')}
          description={t(
            'engagement.season.missions.emptyDescription',
            'New ones appear here as they start.',
          )}
        />
      )}
    </View>
  );
}

interface MissionGroupSectionProps {
  group: MissionGroup;
  onCampaignPress: (campaign: SeasonXpCampaign) => void;
}

export function MissionGroupSection({ group, onCampaignPress }: MissionGroupSectionProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.section}>
      <View style={styles.groupHeader}>
        <View style={styles.badge}>
          <NativeIcon
            family="MaterialCommunityIcons"
            name={group.icon}
            size={responsiveSize(16)}
            color={colors.primary}
          />
        </View>
        <Text variant="body" fontWeight="bold" accessibilityRole="header" style={styles.groupTitle}>
          {group.title}
        </Text>
      </View>
      {group.items.map((campaign) => (
        <MissionCard key={campaign.id} campaign={campaign} onPress={onCampaignPress} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: theme.spacing.md },
  groups: { gap: theme.spacing.xl },
  groupHeader: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  badge: {
    width: responsiveSize(28),
    height: responsiveSize(28),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.sm,
    backgroundColor: theme.colors.primarySoft,
  },
  groupTitle: { flex: 1 },
}));
