import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatTokenAmount } from '@/core/assets/formatters/values';
import { formatUsd } from '@/core/figures';
import { leaveFor } from '@/frame/leaveFor';
import { openSupportAbout } from '@/frame/routes/openSupport';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { TransferNotice, TransferProgress } from '../kit/TransferPieces';
import { useIsSendSlow } from '../kit/useIsSendSlow';
import { EarlierNotice } from '../relay/EarlierNotice';
import type { ConvertibleAsset } from './convertibleAssets';
import { rawToUi } from './convertQuote';
import type { ConvertExecutionState } from './useConvertExecution';

interface ConvertProgressProps extends SheetControls {
  asset: ConvertibleAsset;
  execution: ConvertExecutionState;
  onStartAgain: () => void;
}

/** Where the money is, from the signature to the cash. */
export function ConvertProgress({
  asset,
  execution,
  onStartAgain,
  onClose,
  scrollRef,
}: ConvertProgressProps) {
  const { t } = useTranslation();
  const { status, hasLeft = false, amountRaw = '0', arriving } = execution;
  const { symbol, decimals, chainLabel } = asset;
  const { title, description } = describe(execution, symbol, t);
  const hasArrived = status === 'success';
  const hasGoneWrong = status === 'refunded' || status === 'failed';
  /** There is nothing left to try the same again with. */
  const hasBecomeOther = status === 'refunded' && !isCarried(symbol);
  /** The money has left and did not arrive. */
  const lostId = status === 'failed' ? execution.requestId : undefined;
  const isLate = status === 'pending';
  const isSlow = useIsSendSlow(status === 'signing');
  const close = hasArrived ? t('common.done', 'Done') : t('common.close', 'Close');
  return (
    <View style={styles.fitting}>
      <TransferProgress
        state={hasArrived ? 'done' : status === 'failed' ? 'failed' : 'running'}
        title={title}
        description={description}
        amount={`${formatTokenAmount(rawToUi(amountRaw, decimals))} ${symbol}`}
        amountDetail={t('convert.route', '{{chain}} → Cash', { chain: chainLabel })}
        reference={isLate ? execution.requestId : lostId}
        testID="convert.progress"
        scrollRef={scrollRef}
        actions={
          <>
            {lostId && (
              <Button
                size="full"
                onPress={() => leaveFor(onClose, () => openSupportAbout(lostId))}
                testID="convert.support"
              >
                {t('relay.status.support', 'Contact support')}
              </Button>
            )}
            <Button
              size="full"
              variant={lostId ? 'secondary' : 'primary'}
              onPress={onClose}
              testID="convert.close"
            >
              {close}
            </Button>
            {(hasGoneWrong || isLate) && !hasBecomeOther && (
              <Button size="full" variant="secondary" onPress={onStartAgain} testID="convert.again">
                {isLate
                  ? t('convert.another', 'Convert another amount')
                  : lostId
                    ? t('relay.status.again', 'Start again')
                    : t('common.tryAgain', 'Try again')}
              </Button>
            )}
          </>
        }
      >
        {execution.isEarlier && <EarlierNotice />}
        {!hasGoneWrong && (
          <View style={styles.steps}>
            {hasLeft ? (
              <Step done title={t('convert.step.sent', 'Sent from your wallet')} />
            ) : (
              <Sending title={t('convert.step.sending', 'Sending from your wallet')} isSlow={isSlow} />
            )}
            {hasArrived && (
              <Step
                done
                title={[t('convert.step.added', 'Added to your Cash'), arriving && `≈ ${formatUsd(arriving)}`]
                  .filter(Boolean)
                  .join(' · ')}
              />
            )}
            {hasLeft && !hasArrived && (
              <Step done={false} title={t('convert.step.adding', 'Adding to your Cash')} />
            )}
          </View>
        )}
      </TransferProgress>
    </View>
  );
}

/** One thing that is done, or that is being done. */
export function Step({ done, title }: { done: boolean; title: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.step}>
      {done ? (
        <NativeIcon name="checkmark-circle" size={20} color={colors.success} />
      ) : (
        <ActivityIndicator size="small" color={colors.typography} />
      )}
      <Text variant="bodySmall" fontWeight="semiBold">
        {title}
      </Text>
    </View>
  );
}

/** Money that is about to leave. Whoever waits for it long is told that they need not. */
export function Sending({ title, isSlow }: { title: string; isSlow: boolean }) {
  const { t } = useTranslation();
  return (
    <>
      <Step done={false} title={title} />
      {isSlow && (
        <TransferNotice>
          {t('relay.status.canClose', 'You can close this. We’ll tell you when it arrives.')}
        </TransferNotice>
      )}
    </>
  );
}

/** The bridge swaps everything else for USDC first, and that is what comes back. */
const isCarried = (symbol: string): boolean => symbol === 'USDC';

function describe(
  { status, requestId, errorMessage }: ConvertExecutionState,
  symbol: string,
  t: Translate,
): { title: string; description?: string } {
  switch (status) {
    case 'signing':
      return { title: t('convert.signing', 'Sending…') };
    case 'filling':
      return {
        title: t('convert.filling', 'On its way to Cash'),
        description: t('convert.canClose', 'You can close this. We’ll tell you when it arrives.'),
      };
    case 'pending':
      return {
        title: t('convert.pending', 'Still processing'),
        description: t(
          'convert.doNotResend',
          'This takes longer than usual. Don’t convert this amount again: it may still arrive.',
        ),
      };
    case 'success':
      return { title: t('convert.success', 'Converted to Cash') };
    case 'refunded':
      return {
        title: t('convert.refunded', 'Returned to your wallet'),
        description: isCarried(symbol)
          ? t('convert.refundedDetail', 'The bridge could not deliver, and sent your {{symbol}} back.', {
              symbol,
            })
          : t(
              'convert.refundedAsUsdc',
              'The bridge could not deliver, and sent your money back, usually as USDC.',
            ),
      };
    default:
      return requestId
        ? {
            title: t('convert.failed', 'The conversion failed'),
            description: t(
              'convert.lost',
              'Your {{symbol}} has left your wallet and did not arrive. Contact support with the reference below before you convert again.',
              { symbol },
            ),
          }
        : { title: t('convert.notConverted', 'Nothing was converted'), description: errorMessage };
  }
}

const styles = StyleSheet.create((theme) => ({
  /** A sheet that is as tall as its content must not be filled by it. */
  fitting: { flexShrink: 1, minHeight: 0 },
  steps: { gap: theme.spacing.md, paddingVertical: theme.spacing.lg },
  step: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
}));
