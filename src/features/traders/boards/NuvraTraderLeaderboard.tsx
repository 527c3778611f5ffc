import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openSocialProfile, recordTimeframeForLeaderboardPeriod } from '@/frame/routes/socialRoutes';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { formatBoardUsd } from './list/BoardAmount';
import { BoardList, useBoardTop } from './list/BoardList';
import { type BoardOrder, type BoardPeriod, getBoardOrders, getBoardPeriods } from './list/boardChoices';
import { TradersFailure } from './list/TradersFailure';
import { NuvraBoardHeader } from './nuvra/NuvraBoardHeader';
import { NuvraTraderRow } from './nuvra/NuvraTraderRow';
import { RankingSkeleton } from './nuvra/RankingSkeleton';
import { useNuvraBoard } from './nuvra/useNuvraBoard';

/** How this board writes dollars. */
export const formatNuvraLeaderboardUsd = formatBoardUsd;

export interface NuvraBoardFilters {
  orderBy: BoardOrder;
  /** The last month, unless somebody has chosen. */
  timePeriod?: BoardPeriod;
}

interface NuvraTraderLeaderboardProps {
  isActive: boolean;
  /** Stands first in the toolbar. */
  toolbarStart: ReactNode;
  filters: NuvraBoardFilters;
  onFiltersChange: (filters: NuvraBoardFilters) => void;
}

/** The app's own traders, best first. */
export function NuvraTraderLeaderboard({
  isActive,
  toolbarStart,
  filters,
  onFiltersChange,
}: NuvraTraderLeaderboardProps) {
  const { t } = useTranslation();
  const { timePeriod = 'MONTH', orderBy } = filters;
  const board = useNuvraBoard({ timePeriod, orderBy }, isActive);
  const { listRef, scrollToTop } = useBoardTop();
  const orders = getBoardOrders(t);
  const orderLabel = orders.find(({ value }) => value === orderBy)?.label ?? '';

  const choose = (change: Partial<NuvraBoardFilters>) => {
    haptics.select();
    onFiltersChange({ ...filters, ...change });
    scrollToTop();
  };
  return (
    <View style={styles.board}>
      <View style={styles.toolbar}>
        {toolbarStart}
        <ChoiceMenu
          title={t('social.boards.period', 'Period')}
          choices={getBoardPeriods(t)}
          value={timePeriod}
          onChange={(period) => choose({ timePeriod: period })}
          testID="social.leaderboard.internal.period"
        />
        <ChoiceMenu
          title={t('social.boards.order', 'Rank by')}
          choices={orders}
          value={orderBy}
          onChange={(order) => choose({ orderBy: order })}
          testID="social.leaderboard.internal.order"
        />
      </View>
      <BoardList
        listRef={listRef}
        isActive={isActive}
        onRefresh={board.refetch}
        testID="social.leaderboard.internal"
        header={<NuvraBoardHeader board={board} orderBy={orderBy} orderLabel={orderLabel} />}
        rows={board.entries.map((entry) => ({
          key: entry.profile.id,
          row: (
            <NuvraTraderRow
              entry={entry}
              amount={orderBy === 'PNL' ? entry.pnlUsd : entry.volumeUsd}
              onPress={() =>
                openSocialProfile(entry.profile.id, {
                  tab: 'record',
                  recordTimeframe: recordTimeframeForLeaderboardPeriod(timePeriod),
                })
              }
            />
          ),
        }))}
        nothing={
          board.hasFailed ? (
            <TradersFailure onRetry={() => void board.refetch()} />
          ) : board.isWarming ? (
            <RankingSkeleton />
          ) : (
            <EmptyState
              animated={false}
              icon="podium-outline"
              title={t('social.boards.nuvra.empty', 'Nobody is ranked yet')}
              subtitle={t('social.boards.emptyLine', 'Try a longer period.')}
              testID="social.leaderboard.empty"
            />
          )
        }
        footer={board.entries.length > 0 && board.hasMore ? <ShowMore board={board} /> : null}
      />
    </View>
  );
}

interface ChoiceMenuProps<Value extends string> {
  title: string;
  choices: readonly { value: Value; label: string }[];
  value: Value;
  onChange: (value: Value) => void;
  testID: string;
}

function ChoiceMenu<Value extends string>({
  title,
  choices,
  value,
  onChange,
  testID,
}: ChoiceMenuProps<Value>) {
  const label = choices.find((choice) => choice.value === value)?.label ?? '';
  return (
    <NativeMenu
      size="compact"
      label={label}
      accessibilityLabel={`${title}: ${label}`}
      menuTitle={title}
      actions={choices.map((choice) => ({
        id: choice.value,
        title: choice.label,
        state: choice.value === value ? 'on' : 'off',
      }))}
      onSelect={(id) => {
        const chosen = choices.find((choice) => choice.value === id);
        if (chosen) onChange(chosen.value);
      }}
      testID={testID}
      triggerTestID={`${testID}.trigger`}
    />
  );
}

function ShowMore({ board }: { board: ReturnType<typeof useNuvraBoard> }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.footer}>
      <MotionPressable
        accessibilityRole="button"
        disabled={board.isShowingMore}
        onPress={() => void board.showMore()}
        testID="social.leaderboard.internal.more"
        style={styles.more}
      >
        {board.isShowingMore ? (
          <ActivityIndicator color={colors.secondaryText} />
        ) : (
          <Text variant="bodySmall" fontWeight="semiBold">
            {board.hasFailedToShowMore
              ? t('social.boards.moreFailed', 'That didn’t load. Try again')
              : t('social.boards.more', 'Show more traders')}
          </Text>
        )}
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  board: { flex: 1 },
  toolbar: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
  },
  footer: { alignItems: 'center', paddingVertical: theme.spacing.lg },
  more: {
    minHeight: theme.layout.controlMinHeight,
    minWidth: 200,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.xl,
    borderRadius: theme.radius.md,
    backgroundColor: theme.colors.surface2,
  },
}));
