import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatAddress } from '@/core/assets/formatters/addresses';
import { formatUsd } from '@/core/figures';
import type { CashOutStatus } from '@/core/predictions/cashOuts/cashOutRecords';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { TransferNotice, TransferProgress } from '../kit/TransferPieces';
import { transferStyles } from '../kit/transferStyles';
import type { CashOutAttempt } from './attemptStore';
import { formatCashOutAmount, formatCashOutFiat } from './cashOutFormatters';
import { CASH_OUT_SOURCE } from './cashOutModel';
import { buildCashOutTimeline, cashOutProgress } from './cashOutProgress';
import { describeBeforeFee, getCashOutStatusCopy } from './cashOutStatusCopy';
import { PayoutDetails } from './PayoutDetails';
import { StatusActions } from './StatusActions';
import type { CashOutFlow } from './useCashOutFlow';

interface CashOutStatusStepProps {
  flow: CashOutFlow;
  attempt: CashOutAttempt;
  onClose: () => void;
}

/** Where the money is, and what can be done about it. */
export function CashOutStatusStep({ flow, attempt, onClose }: CashOutStatusStepProps) {
  const { t } = useTranslation();
  const { activity, deposit, breakdown, error, isGone, reviewedUsd, toConfirm } = flow;
  if (activity === 'signing') return <Signing />;
  const { record, cashOutId } = attempt;
  const { amountUsd, source, payoutAmount, payoutCurrency, usdcAmount } = breakdown;
  const amount = formatCashOutAmount(amountUsd, source);
  const order = record?.legs.payout?.providerOrderId;
  const asked =
    record?.stage === 'finish_sending' && deposit === 'unsent' ? describeDeposit(record, t) : undefined;
  const isPaidOut = record?.stage === 'sent' || record?.stage === 'settled';
  return (
    <View style={transferStyles.root}>
      <TransferProgress
        {...getCashOutStatusCopy({ attempt, deposit, isGone, isLate: flow.needsSupport }, t)}
        amount={record && (asked?.amount ?? amount)}
        amountDetail={
          asked?.address ??
          (payoutAmount !== null
            ? t('cashOut.aboutPayout', 'About {{payout}} at your bank', {
                payout: formatCashOutFiat(payoutAmount, payoutCurrency),
              })
            : isPaidOut
              ? describeBeforeFee(t)
              : undefined)
        }
        events={
          record &&
          buildCashOutTimeline({
            stage: record.stage,
            progress: cashOutProgress(record),
            source,
            hasConsolidation: record.legs.consolidation !== undefined,
            usdcAmount,
          })
        }
        details={order ? [{ label: t('cashOut.row.order', 'MoonPay order'), value: order }] : []}
        reference={cashOutId}
        testID="cashout.status"
      >
        {record?.stage === 'choose_payout' && !isGone && <PayoutDetails flow={flow} />}
        {flow.isUnstoppable && (
          <TransferNotice>
            {t('cashOut.alreadySent', 'This payout was already sent, so it can’t be stopped.')}
          </TransferNotice>
        )}
      </TransferProgress>
      <View style={transferStyles.footer}>
        {reviewedUsd !== undefined && !isGone && (
          <ErrorBanner
            tone="warning"
            message={t(
              'cashOut.less',
              '{{part}} of {{whole}} is paid out. The rest of this USDC was used elsewhere.',
              { part: amount, whole: formatCashOutAmount(reviewedUsd, source) },
            )}
            style={styles.error}
            testID="cashout.status.less"
          />
        )}
        {toConfirm !== undefined && (
          <ErrorBanner
            tone="warning"
            message={
              toConfirm > amountUsd
                ? t('cashOut.confirmMore', 'This now takes {{amount}} of your cash. Continue if you agree.', {
                    amount: formatUsd(toConfirm),
                  })
                : t('cashOut.confirmAgain', 'Please confirm {{amount}} once more.', {
                    amount: formatUsd(toConfirm),
                  })
            }
            style={styles.error}
            testID="cashout.status.confirm"
          />
        )}
        {error ? <ErrorBanner message={error} style={styles.error} testID="cashout.status.error" /> : null}
        <StatusActions flow={flow} attempt={attempt} onClose={onClose} />
      </View>
    </View>
  );
}

/** What the button sends, as it will be signed. */
function describeDeposit({ legs }: CashOutStatus, t: Translate) {
  const { depositAmount, depositAddress } = legs.payout ?? {};
  if (!depositAmount || !depositAddress) return undefined;
  return {
    amount: formatCashOutAmount(Number(depositAmount), CASH_OUT_SOURCE.USDC),
    address: t('cashOut.toAddress', 'To MoonPay at {{address}}', {
      address: formatAddress(depositAddress, 'low'),
    }),
  };
}

function Signing() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.signing} role="status" aria-busy testID="cashout.signing">
      <ActivityIndicator size="large" color={colors.typography} />
      <Text variant="bodySmall" color="secondary" align="center">
        {t('cashOut.signing', 'Confirming with your wallet…')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  error: { marginBottom: theme.spacing.md },
  signing: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    padding: theme.layout.pageGutter,
  },
}));
