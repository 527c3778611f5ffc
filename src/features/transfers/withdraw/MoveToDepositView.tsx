import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatAddress } from '@/core/assets/formatters/addresses';
import { formatUsd } from '@/core/figures';
import type { LegacyPosition } from '@/core/trading/setup/oldSafe';
import { Button } from '@/ui/controls/Button';
import { MoneyForm, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { SwipeActionSlider } from '@/ui/keyboard/SwipeActionSlider';
import { type Translate, useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { Step } from '../convert/ConvertProgress';
import { TransferHeader, TransferNotice, TransferProgress, TransferRow } from '../kit/TransferPieces';
import { useIsSendSlow } from '../kit/useIsSendSlow';
import { useMissingBalanceText } from '../kit/useMissingBalanceText';
import { ErrorDisplay } from './ErrorDisplay';
import { type MoveToDeposit, useMoveToDeposit } from './useMoveToDeposit';

interface MoveToDepositViewProps {
  sourceProxyAddress?: string;
  targetProxyAddress?: string;
  onBack?: () => void;
  onClose: () => void;
}

/** Moves what lies in an old Safe into the wallet that the person trades from now. */
export function MoveToDepositView({ onBack, onClose, ...props }: MoveToDepositViewProps) {
  const { t } = useTranslation();
  const move = useMoveToDeposit(props);
  const isMoving = move.state === 'moving';
  // All of it stays the person's own: whoever does not want to wait finds it in one wallet or the other.
  const isSlow = useIsSendSlow(isMoving);
  const hasEnded = move.state !== 'idle' && !isMoving;
  return (
    <ScreenWrapper testID="moveToDeposit">
      <TransferHeader
        title={t('oldSafe.title', 'Move your funds')}
        onBack={hasEnded ? undefined : onBack}
        onClose={onClose}
        disabled={isMoving && !isSlow}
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
  onClose,
}: MoveToDepositViewProps & { move: MoveToDeposit }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { funds, positions, hasSomething, error } = move;
  const missingBalance = useMissingBalanceText(move.hasFailedToLoad);
  if (move.isLoading && !move.hasFailedToLoad) {
    return <ActivityIndicator color={colors.typography} style={styles.loading} />;
  }
  return (
    <MoneyForm style={styles.fill}>
      <MoneyFormText style={styles.fill} contentContainerStyle={styles.content}>
        <View style={styles.notice}>
          <TransferNotice>
            {t('oldSafe.notice', 'Move these funds into your new Polymarket deposit wallet to keep trading.')}
          </TransferNotice>
        </View>
        <TransferRow
          label={t('oldSafe.from', 'From')}
          value={`${t('oldSafe.source', 'Old Safe')} ${formatAddress(sourceProxyAddress)}`}
        />
        <TransferRow
          label={t('oldSafe.to', 'To')}
          value={`${t('oldSafe.target', 'Trading wallet')} ${formatAddress(targetProxyAddress)}`}
        />
        <TransferRow
          label={t('oldSafe.funds', 'Cash')}
          value={funds === undefined ? missingBalance : formatUsd(funds)}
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
        {move.havePositionsFailed && (
          <RetryNotice
            message={t('oldSafe.noPositions', 'Your positions there could not be read.')}
            onRetry={move.retry}
          />
        )}
        {error ? <ErrorDisplay error={error} /> : null}
        {move.state === 'moving' && <Step done={false} title={t('oldSafe.moving', 'Moving…')} />}
        {!hasSomething && !move.hasFailedToLoad && (
          <Text variant="bodySmall" color="secondary">
            {t('oldSafe.nothing', 'There is nothing to move.')}
          </Text>
        )}
      </MoneyFormText>
      <View style={styles.footer}>
        {hasSomething ? (
          <SwipeActionSlider
            useSafeArea={false}
            action={{
              title: move.arePositionsUnread
                ? t('oldSafe.confirmCash', 'Slide to move the cash only')
                : t('oldSafe.confirm', 'Slide to move everything'),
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
    </MoneyForm>
  );
}

function describePosition({ size, outcome, transferable }: LegacyPosition, t: Translate): string {
  const shares = [size, outcome].filter((part) => part !== undefined).join(' ');
  return transferable ? shares : t('oldSafe.stays', '{{shares}} · can’t be moved', { shares });
}

function Ended({ move: { state, arePositionsLeft }, onClose }: { move: MoveToDeposit; onClose: () => void }) {
  const { t } = useTranslation();
  const isConfirmed = state === 'confirmed';
  return (
    <TransferProgress
      state={isConfirmed ? 'done' : 'pending'}
      title={
        isConfirmed
          ? arePositionsLeft
            ? t('oldSafe.cashMoved', 'Your cash has moved')
            : t('oldSafe.moved', 'Moved to your trading wallet')
          : t('oldSafe.pending', 'Still processing')
      }
      description={
        isConfirmed
          ? arePositionsLeft
            ? t('oldSafe.noPositions', 'Your positions there could not be read.')
            : t('oldSafe.movedDetail', 'You can trade with it now.')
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
