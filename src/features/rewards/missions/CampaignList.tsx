import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { SeasonXpCampaign } from '../season/campaigns';
import { CampaignCard } from './CampaignCard';

interface CampaignListProps {
  /** Shown as they come. */
  campaigns: readonly SeasonXpCampaign[];
  isLoading: boolean;
  /** Given when they could not be read. */
  onRetry?: () => void;
  onCampaignPress: (campaign: SeasonXpCampaign) => void;
}

/** The season's missions in the tasks sheet. */
export function CampaignList({ campaigns, isLoading, onRetry, onCampaignPress }: CampaignListProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.list} testID="campaigns">
      <View style={styles.header}>
        <Text variant="h3" accessibilityRole="header">
          {t('missions.title', 'Missions')}
        </Text>
        {campaigns.length > 0 && (
          <Text variant="bodySmall" color="secondary" style={tabularFigures}>
            {campaigns.length}
          </Text>
        )}
      </View>
      {isLoading ? (
        <View style={styles.loading}>
          <ActivityIndicator size="small" color={colors.primary} />
          <Text variant="bodySmall" color="secondary">
            {t('missions.loading', 'Loading campaigns...')}
          </Text>
        </View>
      ) : onRetry ? (
        <RetryNotice
          message={t('missions.failed', 'The missions didn’t load.')}
          onRetry={onRetry}
          testID="campaigns.failed"
        />
      ) : campaigns.length === 0 ? (
        <Surface padding="standard" style={styles.empty}>
          <Text variant="body" fontWeight="bold">
            {t('missions.empty', 'No active missions')}
          </Text>
          <Text variant="bodySmall" color="secondary">
            {t('missions.emptyHint', 'New Nuvra XP missions will appear here soon.')}
          </Text>
        </Surface>
      ) : (
        campaigns.map((campaign) => (
          <CampaignCard key={campaign.id} campaign={campaign} onPress={onCampaignPress} />
        ))
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  list: { gap: theme.layout.cardStackGap },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  loading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  empty: { gap: theme.spacing.xs },
}));
