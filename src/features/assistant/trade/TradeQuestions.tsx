import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatExactCents } from '@/core/figures';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { Input } from '@/ui/inputs/Input';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { ChoiceChip, ConversationalChoice } from './InlinePieces';
import type { TradeAnswers, TradeUnit } from './tradeComposer';
import { humanizeTradeMissingFields } from './tradeMessages';
import { isAffordable, isLimitPrice } from './tradeOrder';
import { readTyped } from './tradeState';
import type { InlineTrade } from './useInlineTrade';

const PRESETS = [1, 5, 10, 25];

/** What is still missing, one question at a time. Each can also be answered in the composer. */
export function TradeQuestions({ trade }: { trade: InlineTrade }) {
  const { t } = useTranslation();
  const { question, selection } = trade;
  const { missingFields = [] } = selection;
  return (
    <>
      {missingFields.length > 1 && (
        <Text variant="caption" color="secondary" testID="assistant.trade.missing">
          {t('assistant.trade.stillNeeded', 'Still needed: {{missing}}.', {
            missing: humanizeTradeMissingFields(missingFields),
          })}
        </Text>
      )}
      {question === 'amount' && <AmountQuestion trade={trade} />}
      {question === 'mode' && <ModeQuestion trade={trade} />}
      {question === 'limit' && <LimitQuestion trade={trade} />}
    </>
  );
}

function AmountQuestion({ trade }: { trade: InlineTrade }) {
  const { t } = useTranslation();
  const { selection, outcome, amountText, isBusy } = trade;
  const { initialUnit: unit, initialMode: mode, initialLimitPrice: limitPrice } = selection;
  const isShares = unit === 'shares';
  const sharePrice =
    mode === 'limit' && isLimitPrice(limitPrice, outcome.tickSize) ? limitPrice : outcome.price;

  function answer(text: string): void {
    const initialAmount = readTyped(text);
    if (!unit) {
      trade.tell(t('assistant.trade.chooseUnit', 'Choose whether to size by Value or Shares.'));
    } else if (initialAmount) {
      trade.answer({ initialAmount });
    } else {
      trade.tell(t('assistant.trade.askAmount', 'Tell me a value or number of shares greater than zero.'));
    }
  }
  /** With the amount as it is typed by now. */
  function changeOrder(how: Partial<TradeAnswers>): void {
    haptics.select();
    trade.answer({ initialAmount: readTyped(amountText), ...how });
  }
  function setPrice(): void {
    changeOrder({ initialMode: 'limit', initialLimitPrice: undefined });
    // It is asked for again, with the old one to start from.
    trade.setLimitText(trade.limitText);
  }
  const units: [TradeUnit, string][] = [
    ['value', t('assistant.trade.value', 'Value')],
    ['shares', t('assistant.trade.shares', 'Shares')],
  ];
  return (
    <>
      <Prompt>
        {t('assistant.trade.howMuch', 'How much {{outcome}} do you want to buy?', { outcome: outcome.label })}
      </Prompt>
      <View style={styles.chips}>
        {units.map(([value, label]) => (
          <ChoiceChip
            key={value}
            label={label}
            selected={unit === value}
            enabled={!isBusy}
            onPress={() => {
              haptics.select();
              trade.setUnit(value);
            }}
            testID={`assistant.trade.unit.${value}`}
          />
        ))}
      </View>
      {unit && (
        <View style={styles.chips}>
          {PRESETS.map((figure) => (
            <ChoiceChip
              key={figure}
              label={
                isShares
                  ? figure === 1
                    ? t('common.oneShare', '1 share')
                    : t('assistant.trade.shareCount', '{{shares}} shares', { shares: figure })
                  : `$${figure}`
              }
              selected={Number(amountText) === figure}
              enabled={
                sharePrice > 0 &&
                !isBusy &&
                isAffordable(isShares ? figure * sharePrice : figure, outcome.balance)
              }
              onPress={() => {
                haptics.select();
                answer(String(figure));
              }}
              testID={`assistant.trade.preset.${figure}`}
            />
          ))}
        </View>
      )}
      <AnswerField
        text={amountText}
        onChange={trade.setAmountText}
        onContinue={() => answer(amountText)}
        isBusy={isBusy}
        placeholder={isShares ? '0' : '$0'}
        label={
          isShares
            ? t('assistant.trade.shareAmount', 'Number of shares')
            : t('assistant.trade.dollarAmount', 'Amount in dollars')
        }
        testID="assistant.trade.amount"
      />
      {mode && (
        <View style={styles.chips}>
          <ChoiceChip
            label={t('assistant.trade.buyNow', 'Buy now')}
            selected={mode === 'market'}
            enabled={!isBusy}
            onPress={() => changeOrder({ initialMode: 'market' })}
            testID="assistant.trade.change.market"
          />
          <ChoiceChip
            label={
              limitPrice === undefined
                ? t('assistant.trade.setPrice', 'Set a price')
                : t('assistant.draft.at', 'At {{price}}', { price: formatExactCents(limitPrice) })
            }
            selected={mode === 'limit'}
            enabled={!isBusy}
            onPress={setPrice}
            testID="assistant.trade.change.limit"
          />
        </View>
      )}
    </>
  );
}

function ModeQuestion({ trade }: { trade: InlineTrade }) {
  const { t } = useTranslation();
  return (
    <>
      <Prompt>{t('assistant.trade.how', 'Buy at the market price, or set your own?')}</Prompt>
      <ConversationalChoice
        title={t('assistant.trade.buyNow', 'Buy now')}
        detail={t('assistant.trade.buyNowDetail', 'At the best price on offer')}
        onPress={() => trade.answer({ initialMode: 'market' })}
        testID="assistant.trade.mode.market"
      />
      <ConversationalChoice
        title={t('assistant.trade.setPrice', 'Set a price')}
        detail={t('assistant.trade.setPriceDetail', 'Waits until somebody sells at your price or below')}
        onPress={() => trade.answer({ initialMode: 'limit' })}
        testID="assistant.trade.mode.limit"
      />
    </>
  );
}

function LimitQuestion({ trade }: { trade: InlineTrade }) {
  const { t } = useTranslation();
  const { limitText, isBusy } = trade;
  const label = t('assistant.trade.limitPrice', 'Limit price in cents');
  return (
    <>
      <Prompt>{t('assistant.trade.whichPrice', 'What is the most you want to pay for a share?')}</Prompt>
      <AnswerField
        text={limitText}
        onChange={trade.setLimitText}
        onContinue={() => {
          const cents = readTyped(limitText);
          if (cents) trade.answer({ initialLimitPrice: Number(cents) / 100 });
          else trade.tell(t('assistant.trade.invalidLimit', 'Enter a valid amount and limit price.'));
        }}
        isBusy={isBusy}
        placeholder="0¢"
        label={label}
        isRight
        testID="assistant.trade.limit"
      />
      <View style={styles.chips}>
        <ChoiceChip
          label={t('assistant.trade.buyNow', 'Buy now')}
          selected={false}
          enabled={!isBusy}
          onPress={() => {
            haptics.select();
            trade.answer({ initialMode: 'market' });
          }}
          testID="assistant.trade.change.market"
        />
      </View>
    </>
  );
}

const Prompt = ({ children }: { children: string }) => (
  <Text variant="body" color="primary" testID="assistant.trade.prompt">
    {children}
  </Text>
);

interface AnswerFieldProps {
  text: string;
  onChange: (text: string) => void;
  onContinue: () => void;
  isBusy: boolean;
  label: string;
  placeholder: string;
  isRight?: boolean;
  testID: string;
}

function AnswerField({
  text,
  onChange,
  onContinue,
  isBusy,
  label,
  isRight,
  testID,
  ...field
}: AnswerFieldProps) {
  const { t } = useTranslation();
  const { accent } = useUnistyles().theme.semanticColors;
  return (
    <View style={styles.field}>
      <Input
        {...field}
        type="amount"
        size="small"
        decimals={2}
        maxLength={9}
        value={text}
        onChangeText={onChange}
        onSubmitEditing={onContinue}
        accessibilityLabel={label}
        showClearButton={false}
        containerStyle={styles.input}
        inputStyle={isRight && styles.right}
        testID={testID}
      />
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('assistant.trade.continue', 'Continue')}
        disabled={isBusy}
        onPress={onContinue}
        style={styles.continue}
        testID={`${testID}.continue`}
      >
        <NativeIcon name="arrow-forward" size={20} color={accent.onAction} />
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create(({ spacing, radius, semanticColors: { accent } }) => ({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  field: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  input: { flex: 1, width: 'auto' },
  right: { textAlign: 'right' },
  continue: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: accent.action,
  },
}));
