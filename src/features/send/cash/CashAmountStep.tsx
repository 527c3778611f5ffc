import { useCashElsewhere } from '@/core/trading/cash/useCashElsewhere';
import { HYPERLIQUID_USDC_PERPS_ADDRESS } from '@/features/deposit/entry/depositDestinations';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { SellFlowAmountStep } from '@/features/transfers/kit/SellFlowAmountStep';
import { TransferRow } from '@/features/transfers/kit/TransferPieces';
import { useMissingBalanceText } from '@/features/transfers/kit/useMissingBalanceText';
import { formatNumberToMaxDecimals } from '@/ui/inputs/amountText';
import { useTranslation } from '@/ui/language';
import { truncateSendAddress } from '../recipient/recipientInput';
import { describeRecipientProblem, useRecipientProblem } from '../recipient/recipientProblem';
import { useSendFlowStore } from '../sendFlowStore';
import { SEND_STEP } from '../sendTypes';
import { findCashAmountProblem } from './cashAmount';
import { useCashNetwork } from './useCashNetwork';
import { useCashSendContext } from './useCashSendContext';

interface CashAmountStepProps {
  onChooseNetwork: () => void;
}

/** How much cash is sent. */
export function CashAmountStep({ onChooseNetwork }: CashAmountStepProps) {
  const { t } = useTranslation();
  const { balance, balanceFormatted, isBalanceReady, hasBalanceFailed, isCashAvailable } =
    useCashSendContext();
  const missingBalance = useMissingBalanceText(hasBalanceFailed);
  // The screen before this one has counted it, too.
  const elsewhere = useCashElsewhere();
  const available = t('send.cashAmount.available', '{{amount}} available', { amount: balanceFormatted });
  const { amountStr, chain, recipient, setAmountStr, setStep } = useSendFlowStore();
  const network = useCashNetwork(chain);
  // The network may have been changed here, and with it the address.
  const problem = useRecipientProblem();
  const amountUsd = amountStr.replace(/\.$/, '');
  const noAccount = t('send.cashAmount.noAccount', 'You have no Cash account yet. Add money first.');
  const complaint = isCashAvailable ? problem && describeRecipientProblem(problem) : noAccount;

  const bringOver = {
    label: t('send.cashAmount.bringOver', 'Bring it over from Hyperliquid'),
    open: () => openPredictionDeposit({ account: null, tokenAddress: HYPERLIQUID_USDC_PERPS_ADDRESS }),
  };

  const goOn = () => {
    setAmountStr(amountUsd);
    setStep(SEND_STEP.REVIEW);
  };
  return (
    <SellFlowAmountStep
      symbol="USD"
      currencySign="$"
      decimals={2}
      amount={amountStr}
      onChangeAmount={setAmountStr}
      maxAmount={isBalanceReady ? formatNumberToMaxDecimals(balance, 2) : ''}
      balanceText={isBalanceReady ? [available, elsewhere].filter(Boolean).join(' · ') : missingBalance}
      error={complaint ?? (Number(amountUsd) > 0 ? findCashAmountProblem(amountUsd, network) : undefined)}
      continueLabel={t('common.continue', 'Continue')}
      canContinue={network !== null}
      onContinue={goOn}
      wayOn={isBalanceReady && elsewhere ? bringOver : undefined}
      testID="send.cash.amount"
    >
      <TransferRow
        label={t('send.to', 'To')}
        value={recipient?.label ?? truncateSendAddress(recipient?.address)}
      />
      <TransferRow
        label={t('send.recipient.arrives', 'Arrives as')}
        value={t('send.recipient.tokenOn', '{{token}} on {{network}}', {
          token: network?.tokenSymbol,
          network: network?.label,
        })}
        onPress={onChooseNetwork}
        testID="send.cash.network"
      />
    </SellFlowAmountStep>
  );
}
