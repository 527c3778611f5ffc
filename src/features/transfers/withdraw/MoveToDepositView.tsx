import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatAddress } from '@/core/assets/formatters/addresses';
import { formatUsd } from '@/core/sdk/formatters';
import { Button } from '@/ui/controls/Button';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { SwipeActionSlider } from '@/ui/keyboard/SwipeActionSlider';
import { type Translate, useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { Step } from '../convert/ConvertProgress';
import { TransferHeader, TransferNotice, TransferProgress, TransferRow } from '../kit/TransferPieces';
import { ErrorDisplay } from './ErrorDisplay';
import type { LegacyPosition } from './legacySafe';
import { type MoveToDeposit, useMoveToDeposit } from './useMoveToDeposit';

interface MoveToDepositViewProps {
  sourceProxyAddress?: string;
  sourceLabel?: string;
  targetProxyAddress?: string;
  targetLabel?: string;
  notice?: string;
  onBack?: () => void;
  onClose: () => void;
}

/** Moves what lies in an old Safe into the wallet that the person trades from now. */
export function MoveToDepositView({ onBack, onClose, ...props }: MoveToDepositViewProps) {
  const { t } = useTranslation();
  const move = useMoveToDeposit(props);
  const hasEnded = move.state !== 'idle' && move.state !== 'moving';
  return (
    <ScreenWrapper testID="moveToDeposit">
      <TransferHeader
        title={t('oldSafe.title', 'Move your funds')}
        onBack={hasEnded ? undefined : onBack}
        onClose={onClose}
        disabled={move.state === 'moving'}
      />
      {hasEnded ? (
        <Ended move={move} onClose={onClose} />
      ) : (
        <Contents move={move} onClose={onClose} {...props} />
      )}
    </ScreenWrapper>
  );
}

function Contents({
  move,
  sourceProxyAddress,
  targetProxyAddress,
  notice,
  onClose,
  ...labels
}: MoveToDepositViewProps & { move: MoveToDeposit }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const {
    sourceLabel = t('oldSafe.source', 'Old Safe'),
    targetLabel = t('oldSafe.target', 'Trading wallet'),
  } = labels;
  const { funds, positions, hasSomething, error } = move;
  if (move.isLoading && !move.hasFailedToLoad) {
    return <ActivityIndicator color={colors.typography} style={styles.loading} />;
  }
  return (
    <>
      <ScrollView
        style={styles.fill}
        contentContainerStyle={styles.content}
        showsVerticalScrollIndicator={false}
      >
        {notice ? (
          <View style={styles.notice}>
            <TransferNotice>{notice}</TransferNotice>
          </View>
        ) : null}
        <TransferRow
          label={t('oldSafe.from', 'From')}
          value={`${sourceLabel} ${formatAddress(sourceProxyAddress)}`}
        />
        <TransferRow
          label={t('oldSafe.to', 'To')}
          value={`${targetLabel} ${formatAddress(targetProxyAddress)}`}
        />
        <TransferRow
          label={t('oldSafe.funds', 'Cash')}
          value={funds === undefined ? '…' : formatUsd(funds)}
          testID="moveToDeposit.funds"
        />
        {positions.map((position) => (
          <TransferRow
            key={position.tokenId}
            label={position.marketTitle ?? t('oldSafe.position', 'Position')}
            value={describePosition(position, t)}
            testID="moveToDeposit.position"
          />
        ))}
        {move.hasFailedToLoad && (
          <ErrorBanner
            message={t('oldSafe.noPositions', 'Your positions there could not be read.')}
            action={{ label: t('common.tryAgain', 'Try again'), onPress: move.retry }}
          />
        )}
        {error ? <ErrorDisplay error={error} /> : null}
        {move.state === 'moving' && <Step done={false} title={t('oldSafe.moving', 'Moving…')} />}
        {!hasSomething && !move.hasFailedToLoad && (
          <Text variant="bodySmall" color="secondary">
            {t('oldSafe.nothing', 'There is nothing to move.')}
          </Text>
        )}
      </ScrollView>
      <View style={styles.footer}>
        {hasSomething ? (
          <SwipeActionSlider
            useSafeArea={false}
            action={{
              title: t('oldSafe.confirm', 'Slide to move everything'),
              onConfirm: move.confirm,
              testID: 'moveToDeposit.confirm',
            }}
          />
        ) : (
          <Button size="full" onPress={onClose} testID="moveToDeposit.close">
            {t('common.close', 'Close')}
          </Button>
        )}
      </View>
    </>
  );
}

function describePosition({ size, outcome, transferable }: LegacyPosition, t: Translate): string {
  const shares = [size, outcome].filter((part) => part !== undefined).join(' ');
  return transferable ? shares : t('oldSafe.stays', '{{shares}} · can’t be moved', { shares });
}

function Ended({ move: { state }, onClose }: { move: MoveToDeposit; onClose: () => void }) {
  const { t } = useTranslation();
  const isConfirmed = state === 'confirmed';
  return (
    <TransferProgress
      state={isConfirmed ? 'done' : 'pending'}
      title={
        isConfirmed
          ? t('oldSafe.moved', 'Moved to your trading wallet')
          : t('oldSafe.pending', 'Still processing')
      }
      description={
        isConfirmed
          ? t('oldSafe.movedDetail', 'You can trade with it now.')
          : t(
              'oldSafe.pendingDetail',
              'The network has not confirmed everything yet. Look again in a few minutes before you move anything else.',
            )
      }
      testID="moveToDeposit.status"
      actions={
        <Button size="full" onPress={onClose} testID="moveToDeposit.done">
          {isConfirmed ? t('common.done', 'Done') : t('common.close', 'Close')}
        </Button>
      }
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  loading: { flex: 1 },
  fill: { flex: 1 },
  content: { paddingHorizontal: theme.layout.pageGutter, paddingBottom: theme.spacing.lg },
  notice: { paddingBottom: theme.spacing.md },
  footer: { paddingHorizontal: theme.layout.pageGutter, paddingVertical: theme.spacing.md },
}));
