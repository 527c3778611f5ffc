import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import {
  formatPredictionTransferAmount,
  type TransferResultPresentation,
} from '@/core/trading/linked/transfers/transferRules';
import { leaveFor } from '@/frame/leaveFor';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { ErrorBanner } from '@/ui/feedback/ErrorBanner';
import { useIsJustShown } from '@/ui/gestures/useIsJustShown';
import { MoneyForm, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { useTranslation } from '@/ui/language';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { MoveSupport } from './OpenMoves';
import { TransferForm } from './TransferForm';
import { AccountSummary, TransferResultReceipt, TransferRoute } from './transferPieces';
import { type AccountTransfer, type TransferAccount, useAccountTransfer } from './useAccountTransfer';

type Props = SheetProps<typeof SHEET_IDS.ACCOUNT_TRANSFER>;

/** Moves cash from one of the person's prediction accounts to another. */
export function LinkedPredictionTransferModal(props: Props) {
  // Opened again for another account, it begins anew.
  return <Transfer key={`${props.source?.accountId}:${props.destinationId}:${props.moveKey}`} {...props} />;
}

function Transfer({ onClose, scrollRef, ...payload }: Props) {
  const { t } = useTranslation();
  const transfer = useAccountTransfer(payload);
  const { review, destination, result } = transfer;
  const reviewed = review &&
    destination && {
      transfer,
      destination,
      amount: formatPredictionTransferAmount(review.amountRaw),
      onClose,
    };
  const from = t('accountTransfer.fromAccount', 'From {{account}}', { account: transfer.source.label });
  const header = (
    <SheetHeader
      title={
        review ? t('accountTransfer.review', 'Review transfer') : t('accountTransfer.title', 'Move cash')
      }
      subtitle={review ? undefined : from}
      onClose={onClose}
      testID="accountTransfer.header"
    />
  );
  return (
    <MoneyForm style={styles.sheet} testID="accountTransfer">
      {reviewed ? (
        <MoneyFormText key="review" scrollRef={scrollRef} style={styles.sheet}>
          {!result && header}
          {result ? <Result {...reviewed} result={result} /> : <Review {...reviewed} />}
        </MoneyFormText>
      ) : (
        <TransferForm transfer={transfer} onClose={onClose} scrollRef={scrollRef} header={header} />
      )}
    </MoneyForm>
  );
}

interface StepProps {
  transfer: AccountTransfer;
  destination: TransferAccount;
  amount: string;
  onClose: () => void;
}

function Review({ transfer, destination, amount, onClose }: StepProps) {
  const { t } = useTranslation();
  const { source, error, doubt } = transfer;
  const isSubmitting = transfer.step === 'submitting';
  // "Confirm transfer" stands where "Review transfer" stood.
  const isNew = useIsJustShown('review');
  const summary = (label: string, { label: name, detail, kind }: TransferAccount) => (
    <AccountSummary label={label} name={name} detail={detail} kind={kind} />
  );
  return (
    <View style={styles.step}>
      <TransferRoute sourceKind={source.kind} destinationKind={destination.kind} />
      <View>
        <Text variant="balanceBig" align="center" testID="accountTransfer.amount">{`$${amount}`}</Text>
        <Text variant="caption" color="secondary" align="center">
          {t('accountTransfer.asset', 'pUSD · Polygon')}
        </Text>
      </View>
      <View style={styles.accounts}>
        {summary(t('accountTransfer.from', 'From'), source)}
        {summary(t('accountTransfer.to', 'To'), destination)}
      </View>
      {error !== null && (
        <ErrorBanner tone={doubt ? 'warning' : 'error'} message={error} testID="accountTransfer.error" />
      )}
      {doubt === 'locked' && transfer.review && (
        <MoveSupport reference={transfer.review.preparation.preparationId} onClose={onClose} />
      )}
      <View style={styles.actions}>
        {doubt !== 'locked' && (
          <Button
            size="full"
            loading={isSubmitting}
            disabled={isNew}
            onPress={transfer.submit}
            testID="accountTransfer.submit"
          >
            {doubt
              ? t('accountTransfer.checkAgain', 'Check again')
              : t('accountTransfer.confirm', 'Confirm transfer')}
          </Button>
        )}
        <Button
          size="full"
          variant={doubt === 'locked' ? 'secondary' : 'ghost'}
          disabled={isSubmitting}
          onPress={doubt ? onClose : transfer.edit}
          testID="accountTransfer.back"
        >
          {doubt ? t('common.close', 'Close') : t('accountTransfer.edit', 'Edit transfer')}
        </Button>
      </View>
    </View>
  );
}

const TONES = {
  success: { icon: 'checkmark', color: 'success' },
  error: { icon: 'close', color: 'error' },
  attention: { icon: 'alert', color: 'warning' },
  processing: { icon: null, color: 'secondaryText' },
} as const;

function Result({
  transfer,
  destination,
  amount,
  onClose,
  result,
}: StepProps & { result: TransferResultPresentation }) {
  const { colors, sizes } = useUnistyles().theme;
  const { icon, color } = TONES[result.tone];
  const next = result.tone === 'success' ? transfer.next : undefined;
  return (
    <View style={styles.step} testID="accountTransfer.result">
      <View style={styles.outcome} aria-live="polite">
        <View style={[styles.mark, { backgroundColor: withAlpha(colors[color], 0.14) }]}>
          {icon ? (
            <NativeIcon name={icon} size={sizes.iconXl} color={colors[color]} />
          ) : (
            <ActivityIndicator color={colors[color]} aria-hidden />
          )}
        </View>
        <Text variant="h1" fontWeight="bold" align="center" accessibilityRole="header">
          {result.title}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {result.body}
        </Text>
      </View>
      <TransferResultReceipt
        amount={amount}
        sourceKind={transfer.source.kind}
        sourceLabel={transfer.source.label}
        destinationKind={destination.kind}
        destinationLabel={destination.label}
      />
      {result.tone === 'attention' && transfer.transfer && (
        <MoveSupport reference={transfer.transfer.transferId} onClose={onClose} />
      )}
      <View style={styles.actions}>
        {next && (
          <Button size="full" onPress={() => leaveFor(onClose, next.open)} testID="accountTransfer.wayOn">
            {next.label}
          </Button>
        )}
        <Button
          size="full"
          variant={next ? 'ghost' : 'primary'}
          onPress={onClose}
          testID="accountTransfer.done"
        >
          {result.actionLabel}
        </Button>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  /** As tall as its content, and scrolled on a low screen. */
  sheet: { flexGrow: 0, flexShrink: 1, minHeight: 0 },
  step: { gap: theme.spacing.xl, padding: theme.layout.pageGutter },
  accounts: {
    gap: theme.spacing.lg,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.groupRadius,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  actions: { gap: theme.spacing.xs },
  outcome: { alignItems: 'center', gap: theme.spacing.sm, paddingTop: theme.spacing.md },
  mark: {
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    marginBottom: theme.spacing.xs,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
