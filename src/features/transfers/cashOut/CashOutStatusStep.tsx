import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { TransferNotice, TransferProgress } from '../kit/TransferPieces';
import { transferStyles } from '../kit/transferStyles';
import type { CashOutAttempt } from './attemptStore';
import { formatCashOutAmount, formatCashOutFiat } from './cashOutFormatters';
import { buildCashOutTimeline, cashOutProgress } from './cashOutProgress';
import { getCashOutStatusCopy } from './cashOutStatusCopy';
import { PayoutDetails } from './PayoutDetails';
import { NextAction, StartOver } from './StatusActions';
import type { CashOutFlow } from './useCashOutFlow';

interface CashOutStatusStepProps {
  flow: CashOutFlow;
  attempt: CashOutAttempt;
  onClose: () => void;
}

/** Where the money is, and what can be done about it. */
export function CashOutStatusStep({ flow, attempt, onClose }: CashOutStatusStepProps) {
  const { t } = useTranslation();
  const { activity, deposit, breakdown, error, sentReference } = flow;
  if (activity === 'signing') return <Signing />;
  const { record, cashOutId } = attempt;
  const { amountUsd, source, payoutAmount, payoutCurrency, usdcAmount } = breakdown;
  return (
    <View style={transferStyles.root}>
      <TransferProgress
        {...getCashOutStatusCopy({ attempt, deposit }, t)}
        amount={record && formatCashOutAmount(amountUsd, source)}
        amountDetail={
          payoutAmount === null
            ? undefined
            : t('cashOut.aboutPayout', 'About {{payout}} at your bank', {
                payout: formatCashOutFiat(payoutAmount, payoutCurrency),
              })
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
        reference={sentReference ?? record?.legs.payout?.providerOrderId ?? cashOutId}
        actions={<StartOver flow={flow} attempt={attempt} />}
        testID="cashout.status"
      >
        {record?.stage === 'choose_payout' && <PayoutDetails flow={flow} />}
        {sentReference && (
          <TransferNotice>
            {t('cashOut.alreadySent', 'This payout was already sent, so it can’t be stopped.')}
          </TransferNotice>
        )}
      </TransferProgress>
      <View style={transferStyles.footer}>
        {error ? <ErrorBanner message={error} style={styles.error} testID="cashout.status.error" /> : null}
        <NextAction flow={flow} attempt={attempt} onClose={onClose} />
      </View>
    </View>
  );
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
