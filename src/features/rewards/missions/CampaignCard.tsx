import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { SeasonXpCampaign } from '../season/campaigns';
import { CampaignButton } from './CampaignButton';
import { getCampaignRequirementLabel, getCampaignRewardLabel, getCampaignStatusLabel } from './campaignTexts';

interface CampaignCardProps {
  campaign: SeasonXpCampaign;
  onPress: (campaign: SeasonXpCampaign) => void;
}

const ICONS = new Map<string | undefined, string>([
  ['swap', 'swap-horizontal'],
  ['onramp', 'wallet-plus-outline'],
  ['prediction_trade', 'chart-timeline-variant'],
  ['combo_execution', 'vector-combine'],
  ['review_ios', 'star-outline'],
  ['review_android', 'star-outline'],
  ['review', 'star-outline'],
  ['login', 'login'],
  ['daily_check_in', 'login'],
]);

/** A mission in the tasks sheet. */
export function CampaignCard({ campaign, onPress }: CampaignCardProps) {
  const { colors } = useUnistyles().theme;
  const { id, title, description, actionRequirement, task } = campaign;
  return (
    <View style={styles.card} testID={`campaign.${id}`}>
      <View style={styles.header}>
        <View style={styles.icon}>
          <NativeIcon
            family="MaterialCommunityIcons"
            name={ICONS.get(actionRequirement?.actionType ?? task.type) ?? 'gift-outline'}
            size={responsiveSize(20)}
            color={colors.primary}
          />
        </View>
        <View style={styles.copy}>
          <Text variant="body" fontWeight="bold" numberOfLines={2}>
            {title}
          </Text>
          {description ? (
            <Text variant="caption" color="secondary" numberOfLines={2}>
              {description}
            </Text>
          ) : null}
        </View>
      </View>
      <View style={styles.meta}>
        <View style={styles.reward}>
          <Text variant="caption" fontWeight="bold" style={[tabularFigures, styles.rewardText]}>
            {getCampaignRewardLabel(campaign)}
          </Text>
        </View>
        <Text variant="caption" color="secondary" numberOfLines={1} style={styles.requirement}>
          {getCampaignRequirementLabel(campaign) ?? getCampaignStatusLabel(campaign)}
        </Text>
      </View>
      <CampaignButton campaign={campaign} onPress={onPress} testID={`campaign.${id}.action`} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  header: { flexDirection: 'row', gap: theme.spacing.md },
  icon: {
    width: responsiveSize(40),
    height: responsiveSize(40),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  copy: { flex: 1, minWidth: 0, gap: 2 },
  meta: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  reward: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  rewardText: { color: theme.colors.primaryContent },
  requirement: { flex: 1, minWidth: 0 },
}));
