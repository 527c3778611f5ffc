import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { CampaignButton } from '../missions/CampaignButton';
import {
  getCampaignRequirementLabel,
  getCampaignRewardLabel,
  isCampaignAwaitingReview,
  isCampaignCompleted,
} from '../missions/campaignTexts';
import type { SeasonXpCampaign } from '../season/campaigns';
import { XpEarnHint } from '../xpHint/XpEarnHint';
import { panelStyles } from './panelStyles';
import { campaignStatusLabel, missionIcon } from './seasonFormat';

interface MissionCardProps {
  campaign: SeasonXpCampaign;
  onPress: (campaign: SeasonXpCampaign) => void;
}

type Look = 'open' | 'pending' | 'completed';

const lookOf = (campaign: SeasonXpCampaign): Look => {
  if (isCampaignCompleted(campaign)) return 'completed';
  return isCampaignAwaitingReview(campaign) ? 'pending' : 'open';
};

/** A mission in the season hub. */
export function MissionCard({ campaign, onPress }: MissionCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { id, title, description, rewards } = campaign;
  const look = lookOf(campaign);
  const accent = { open: colors.primary, pending: colors.warning, completed: colors.primaryContent }[look];
  return (
    <View style={[panelStyles.panel, styles.card]} testID={`mission.${id}`}>
      <View style={styles.top}>
        <View style={[styles.icon, styles[look]]}>
          <NativeIcon
            family="MaterialCommunityIcons"
            name={missionIcon(campaign)}
            size={responsiveSize(20)}
            color={accent}
          />
        </View>
        <View style={panelStyles.copy}>
          <View style={styles.titleRow}>
            <Text variant="body" fontWeight="bold" numberOfLines={2} style={styles.grow}>
              {title}
            </Text>
            <View style={[styles.status, styles[look]]}>
              <Text
                variant="small"
                fontWeight="bold"
                style={{ color: accent }}
                testID={`mission.${id}.status`}
              >
                {campaignStatusLabel(campaign, t)}
              </Text>
            </View>
          </View>
          {description ? (
            <Text variant="caption" color="secondary" numberOfLines={2}>
              {description}
            </Text>
          ) : null}
        </View>
      </View>
      <View style={styles.meta}>
        <Text variant="caption" color="secondary" numberOfLines={1} style={styles.grow}>
          {getCampaignRequirementLabel(campaign)}
        </Text>
        <XpEarnHint
          xp={rewards.xpPoints}
          // Money that comes with it is part of the reward.
          text={rewards.cashBonusUsd > 0 ? getCampaignRewardLabel(campaign) : undefined}
        />
      </View>
      <CampaignButton campaign={campaign} onPress={onPress} testID={`mission.${id}.action`} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: theme.spacing.md, padding: theme.layout.cardPadding },
  top: { flexDirection: 'row', gap: theme.spacing.md },
  icon: {
    width: responsiveSize(40),
    height: responsiveSize(40),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    borderWidth: theme.border.width,
  },
  open: { backgroundColor: theme.colors.primarySoft, borderColor: withAlpha(theme.colors.primary, 0.14) },
  pending: { backgroundColor: theme.colors.warningSoft, borderColor: theme.colors.warningSoft },
  completed: { backgroundColor: theme.colors.primary, borderColor: theme.colors.primary },
  titleRow: { flexDirection: 'row', alignItems: 'flex-start', gap: theme.spacing.sm },
  grow: { flex: 1, minWidth: 0 },
  status: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
  },
  meta: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
}));
