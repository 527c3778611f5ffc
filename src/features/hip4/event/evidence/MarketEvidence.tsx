import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ActivityList, type ActivityListProps } from './ActivityList';
import { DisclosureSection } from './DisclosureSection';
import { type EvidenceTab, Hip4EvidenceTabs } from './Hip4EvidenceTabs';

export interface MarketEvidenceProps {
  activity: ActivityListProps;
  depthSummary: string;
  tradesSummary: string;
  depthContent: ReactNode;
  /** Nothing for somebody who holds nothing. */
  positionContent: ReactNode;
  /** It has been read what the person holds. */
  isPositionKnown?: boolean;
  /** In dollars; null while it is not known. */
  positionValue: string | null;
  rules: string;
}

function Rules({ iconSize, children }: { iconSize: number; children: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.rules}>
      <NativeIcon name="information-circle-outline" size={iconSize} color={colors.secondaryText} />
      <Text variant={iconSize > 14 ? 'bodySmall' : 'caption'} style={styles.rulesText}>
        {children}
      </Text>
    </View>
  );
}

interface OutcomeEvidenceProps extends MarketEvidenceProps {
  selectedTab: EvidenceTab;
  onSelectTab(tab: EvidenceTab): void;
}

/** What stands behind the chosen one of several outcomes. */
export function OutcomeEvidence({
  activity,
  positionContent,
  isPositionKnown = true,
  positionValue,
  rules,
  selectedTab,
  onSelectTab,
  ...given
}: OutcomeEvidenceProps) {
  const { t } = useTranslation();
  const unvalued = positionContent || !isPositionKnown ? '--' : t('hip4.position.none', 'No position');
  return (
    <Hip4EvidenceTabs
      {...given}
      selectedTab={selectedTab}
      onSelect={onSelectTab}
      positionSummary={positionValue ?? unvalued}
      tradesContent={<ActivityList {...activity} />}
      positionContent={positionContent}
      rulesContent={<Rules iconSize={16}>{rules}</Rules>}
    />
  );
}

interface BinaryEvidenceProps extends MarketEvidenceProps {
  /** The page shows the order book elsewhere. */
  isCompact: boolean;
  startsWithPosition: boolean;
}

/** What stands behind a yes/no market, to be opened section by section. */
export function BinaryEvidence({
  activity,
  depthSummary,
  tradesSummary,
  depthContent,
  positionContent,
  positionValue,
  rules,
  isCompact,
  startsWithPosition,
}: BinaryEvidenceProps) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState({
    orderBook: false,
    activity: false,
    position: startsWithPosition,
  });
  const section = (name: keyof typeof expanded) => ({
    expanded: expanded[name],
    onPress: () => setExpanded({ ...expanded, [name]: !expanded[name] }),
  });
  return (
    <View>
      {!isCompact && (
        <DisclosureSection
          {...section('orderBook')}
          title={t('hip4.section.orderBook', 'Order book')}
          actionLabel={
            expanded.orderBook
              ? t('hip4.section.hideOrderBook', 'Hide order book')
              : t('hip4.section.showOrderBook', 'Show order book')
          }
          icon="layers-outline"
          summary={depthSummary}
          testID="hip4.orderBook"
        >
          {depthContent}
        </DisclosureSection>
      )}
      <DisclosureSection
        {...section('activity')}
        title={t('hip4.section.activity', 'Recent activity')}
        actionLabel={
          expanded.activity
            ? t('hip4.section.hideActivity', 'Hide recent activity')
            : t('hip4.section.showActivity', 'Show recent activity')
        }
        icon="pulse-outline"
        summary={tradesSummary}
        testID="hip4.activity"
      >
        <ActivityList {...activity} />
      </DisclosureSection>
      {positionContent ? (
        <DisclosureSection
          {...section('position')}
          title={t('hip4.section.position', 'Your position')}
          actionLabel={
            expanded.position
              ? t('hip4.section.hidePosition', 'Hide your position')
              : t('hip4.section.showPosition', 'Show your position')
          }
          icon="wallet-outline"
          summary={positionValue ?? '--'}
          testID="hip4.position"
        >
          {positionContent}
        </DisclosureSection>
      ) : null}
      <Rules iconSize={14}>{rules}</Rules>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  rules: { flexDirection: 'row', gap: theme.spacing.sm, paddingTop: theme.spacing.sm },
  rulesText: { flex: 1 },
}));
