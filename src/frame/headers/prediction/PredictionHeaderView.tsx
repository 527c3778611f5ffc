import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar, getInitials } from '@/ui/display/Avatar';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { type SmoothHeaderAction, SmoothScreenHeader } from '../smooth/SmoothScreenHeader';

/** What a screen decides about its header. An action without a handler is not drawn. */
export interface PredictionHeaderOptions {
  title?: string;
  /** With it, the way back stands where the account would. */
  onBackPress?: () => void;
  backAccessibilityLabel?: string;
  onInfoPress?: () => void;
  onSearchPress?: () => void;
  onWatchlistPress?: () => void;
  watchlistCount?: number;
  onAskPress?: () => void;
  onFilterPress?: () => void;
  filterCount?: number;
  customActions?: readonly SmoothHeaderAction[];
  tabs?: ReactNode;
  centerSlot?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

interface PredictionHeaderViewProps extends PredictionHeaderOptions {
  displayName: string;
  avatarUri?: string;
  isGuest: boolean;
  showConnectionIssue: boolean;
  onAccountPress: () => void;
  onPortfolioPress?: () => void;
}

export function PredictionHeaderView(props: PredictionHeaderViewProps) {
  const { title, onBackPress, watchlistCount, filterCount, customActions = [], centerSlot } = props;
  const { t } = useTranslation();
  const { fontScale } = useAppDimensions();
  const isShort = (title?.length ?? 0) * fontScale <= LONGEST_LARGE_TITLE;
  const action = (id: string, icon: string, label: string, onPress?: () => void, count?: number) => ({
    id,
    icon,
    accessibilityLabel: count ? `${label}, ${count}` : label,
    onPress: onPress && (() => onPress()),
    badgeLabel: count || undefined,
    testID: `prediction.header.${id}`,
  });
  const actions = [
    action('search', 'search-outline', t('prediction.header.search', 'Search'), props.onSearchPress),
    action('ask', 'sparkles-outline', t('prediction.header.ask', 'Ask'), props.onAskPress),
    action(
      'filter',
      'options-outline',
      t('prediction.header.filter', 'Filters'),
      props.onFilterPress,
      filterCount,
    ),
    action(
      'watchlist',
      'bookmark-outline',
      t('prediction.header.watchlist', 'Watchlist'),
      props.onWatchlistPress,
      watchlistCount,
    ),
    action(
      'info',
      'information-circle-outline',
      t('prediction.header.info', 'How it works'),
      props.onInfoPress,
    ),
    action(
      'portfolio',
      'pie-chart-outline',
      t('prediction.header.positions', 'Your positions'),
      props.onPortfolioPress,
    ),
  ].filter(({ onPress }) => onPress);
  return (
    <SmoothScreenHeader
      mode="title"
      titleAlign="left"
      backButton={onBackPress && { onPress: onBackPress, accessibilityLabel: props.backAccessibilityLabel }}
      leftSlot={!onBackPress && <AccountButton {...props} showsName={!title && !centerSlot} />}
      title={centerSlot ?? title}
      titleStyle={!onBackPress && isShort && styles.tabTitle}
      actions={[...actions, ...customActions]}
      tabs={props.tabs}
      tabsPlacement="fullBleed"
      style={props.style}
      testID="prediction.header"
    />
  );
}

/** Longer names of a tab are written smaller, so that they stay whole beside three actions. */
const LONGEST_LARGE_TITLE = 10;

const AVATAR_SIZE = responsiveSize(38);

function AccountButton({
  displayName,
  avatarUri,
  isGuest,
  showConnectionIssue,
  onAccountPress,
  showsName,
}: PredictionHeaderViewProps & { showsName: boolean }) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const label = t('tabs.account', 'Account');
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={
        showConnectionIssue ? `${label}, ${t('prediction.header.connectionIssue', 'connection lost')}` : label
      }
      hitSlop={6}
      onPress={() => onAccountPress()}
      style={styles.account}
      testID="tab.account"
    >
      <View>
        {isGuest ? (
          <View style={styles.guest}>
            <NativeIcon name="person-outline" size={sizes.iconMd} color={colors.typography} />
          </View>
        ) : (
          <Avatar source={avatarUri} initials={getInitials(displayName)} size={AVATAR_SIZE} />
        )}
        {showConnectionIssue && (
          <View style={styles.connectionDot} testID="prediction.header.connectionIssue" />
        )}
      </View>
      {showsName && (
        <Text variant="body" fontWeight="bold" numberOfLines={1} style={styles.name}>
          {displayName}
        </Text>
      )}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  tabTitle: { fontSize: theme.typography.heading, lineHeight: responsiveSize(30) },
  account: { flexDirection: 'row', alignItems: 'center', gap: responsiveSize(10) },
  name: { maxWidth: responsiveSize(140) },
  guest: {
    width: AVATAR_SIZE,
    height: AVATAR_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.colors.glassSurfaceStrong,
  },
  connectionDot: {
    position: 'absolute',
    top: 1,
    right: 1,
    width: 8,
    height: 8,
    borderRadius: 4,
    backgroundColor: theme.colors.down,
  },
}));
