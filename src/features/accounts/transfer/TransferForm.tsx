import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { compareDecimalStrings, decimalAmountToRaw } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS as DECIMALS } from '@/core/chains/polygonTokens';
import { formatSpendableUsd } from '@/core/figures';
import { useCashElsewhere } from '@/core/trading/cash/useCashElsewhere';
import {
  describeSameMove,
  findSameMove,
  type OpenMove,
  useOpenMoves,
} from '@/core/trading/linked/transfers/openMoves';
import { getTransferBlockReason } from '@/core/trading/linked/transfers/transferRules';
import { leaveFor } from '@/frame/leaveFor';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Button } from '@/ui/controls/Button';
import { haptics } from '@/ui/haptics';
import { AnimatedAmountDisplay } from '@/ui/inputs/AnimatedAmountDisplay';
import { sanitizeAmountInput } from '@/ui/inputs/amountText';
import { MoneyFormButton, MoneyFormText } from '@/ui/inputs/MoneyForm';
import { shareOfBalance } from '@/ui/keyboard/amountKeys';
import { NumberKeyboard } from '@/ui/keyboard/NumberKeyboard';
import { typeSheetKey } from '@/ui/keyboard/NumberKeyboardSheet';
import { useTranslation } from '@/ui/language';
import { useHasLargeText } from '@/ui/layout/largeText';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { OpenMoves } from './OpenMoves';
import type { AccountTransfer } from './useAccountTransfer';
import { openDepositFor } from './wayOn';

/** Less than it can't be seen, and is not worth moving. */
const SMALLEST_AMOUNT = '0.01';

interface TransferFormProps extends SheetControls {
  transfer: AccountTransfer;
  header: ReactNode;
}

/** Where the cash goes, and how much. The keypad stays in sight. */
export function TransferForm({ transfer, header, onClose, scrollRef }: TransferFormProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { source, destination, balance, amount, setAmount, isPreparing } = transfer;
  const openMoves = useOpenMoves();
  // Whoever came for one finds it first, until they type.
  const isAskedFor = ({ key }: OpenMove) => key === transfer.moveKey && amount === '';
  const hasLargeText = useHasLargeText();
  const entered = amount.replace(/\.$/, '');
  const amountRaw = compareDecimalStrings(entered, '0') === 1 ? decimalAmountToRaw(entered, DECIMALS) : null;
  const isMoving =
    destination &&
    amountRaw &&
    findSameMove(openMoves, { sourceId: source.id, destinationId: destination.id, amountRaw });
  // The dock counts it, too.
  const elsewhere = useCashElsewhere(source.kind === 'nuvra');
  const missing = transfer.onRetryBalance
    ? t('accountTransfer.balanceUnknown', 'Balance unavailable')
    : t('portfolio.cash.loading', 'Loading cash balance…');
  const amountLeft = formatSpendableUsd(Number(balance));
  const held = t('accountTransfer.available', '{{amount}} available', { amount: amountLeft });
  const olderDollars = Number(transfer.olderDollars ?? 0);
  const older =
    olderDollars >= Number(SMALLEST_AMOUNT) &&
    t(
      'accountTransfer.olderDollars',
      '{{amount}} more in USDC.e, once you open this account on Polymarket’s website',
      { amount: formatSpendableUsd(olderDollars) },
    );
  const available = balance === null ? missing : [held, elsewhere, older].filter(Boolean).join(' · ');
  const isTooMuch = balance !== null && compareDecimalStrings(entered, balance) === 1;
  const blocked = destination
    ? getTransferBlockReason({ source, destination }, t)
    : t('accountTransfer.noDestination', 'Link a Polymarket account to move cash between accounts.');
  const tooMuch = elsewhere ? available : t('accountTransfer.tooMuch', 'That is more than this account has.');
  const hindrance = blocked ?? (isMoving ? describeSameMove() : null) ?? (isTooMuch ? tooMuch : null);
  const complaint = hindrance ?? transfer.error;

  const isEmpty = balance !== null && compareDecimalStrings(balance, SMALLEST_AMOUNT) === -1;
  const deposit = {
    label: t('accountPicker.addFunds', 'Add funds to {{account}}', { account: source.label }),
    open: () => openDepositFor(destination?.id),
  };
  const needsDeposit = source.kind === 'nuvra' && (isEmpty || isTooMuch);
  const wayOn = needsDeposit ? deposit : isEmpty && transfer.next;

  const to = transfer.next
    ? t('accountTransfer.firstStep', 'First to your Nuvra account: cash can only leave from there.')
    : t('accountTransfer.to', 'To');
  const preset = (label: string, percent: number) => ({
    label,
    disabled: balance === null,
    onPress: () => setAmount(sanitizeAmountInput(shareOfBalance(balance ?? '0', percent, 2), DECIMALS)),
  });

  return (
    <>
      <MoneyFormText scrollRef={scrollRef} style={styles.texts}>
        {header}
        <OpenMoves moves={openMoves.filter(isAskedFor)} onClose={onClose} />
        <View style={hasLargeText && styles.amountFirst}>
          {destination && (
            <View style={styles.destination}>
              <Text variant="caption" color="secondary">
                {to}
              </Text>
              <View style={styles.choices} accessibilityRole="radiogroup" accessibilityLabel={to}>
                {transfer.destinations.map(({ id, label, detail }) => (
                  <MotionPressable
                    key={id}
                    accessibilityRole="radio"
                    accessibilityState={{ checked: id === destination.id }}
                    accessibilityLabel={`${label}, ${detail}`}
                    disabled={isPreparing}
                    onPress={() => {
                      haptics.select();
                      transfer.chooseDestination(id);
                    }}
                    testID={`accountTransfer.to.${id}`}
                    style={[styles.choice, id === destination.id && styles.chosen]}
                  >
                    <Text variant="caption" fontWeight="semiBold" color="primary">
                      {label}
                    </Text>
                    <Text variant="caption" color="secondary">
                      {detail}
                    </Text>
                  </MotionPressable>
                ))}
              </View>
            </View>
          )}
          <View style={styles.amount}>
            <AnimatedAmountDisplay
              amount={`$${amount || '0'}`}
              color={isTooMuch ? theme.colors.error : undefined}
            />
            {transfer.onRetryBalance && !complaint ? (
              <RetryNotice
                message={t('accountTransfer.balanceUnknown', 'Balance unavailable')}
                onRetry={transfer.onRetryBalance}
                testID="accountTransfer.balance.error"
              />
            ) : (
              <Text
                variant="bodySmall"
                color={complaint ? 'error' : 'secondary'}
                align="center"
                aria-live="polite"
                testID="accountTransfer.hint"
              >
                {complaint ?? available}
              </Text>
            )}
          </View>
        </View>
        <OpenMoves moves={openMoves.filter((move) => !isAskedFor(move))} onClose={onClose} />
      </MoneyFormText>
      <NumberKeyboard
        value={amount}
        disabled={isPreparing}
        onKeyPress={(key) => setAmount((text) => typeSheetKey(text, key, DECIMALS))}
        onDelete={() => setAmount((text) => text.slice(0, -1))}
        presets={[preset('25%', 25), preset('50%', 50), preset(t('common.max', 'Max'), 100)]}
        footerContent={
          wayOn ? (
            <Button size="full" onPress={() => leaveFor(onClose, wayOn.open)} testID="accountTransfer.wayOn">
              {wayOn.label}
            </Button>
          ) : (
            <MoneyFormButton
              size="full"
              disabled={hindrance !== null || !amountRaw}
              loading={isPreparing}
              onPress={() => amountRaw && transfer.prepare(amountRaw)}
              testID="accountTransfer.review"
            >
              {t('accountTransfer.review', 'Review transfer')}
            </MoneyFormButton>
          )
        }
      />
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  /** Beside the keypad there is room for little more than what it types. */
  amountFirst: { flexDirection: 'column-reverse' },
  texts: { flexGrow: 0, flexShrink: 1, minHeight: 0 },
  destination: {
    gap: theme.spacing.sm,
    paddingTop: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
  },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  choice: {
    flexGrow: 1,
    flexBasis: '40%',
    paddingVertical: theme.spacing.sm,
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.lg,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  chosen: { borderColor: theme.colors.primary },
  amount: { gap: theme.spacing.xs, padding: theme.layout.pageGutter },
}));
