/*
 * Builds the screen for adding cash out of `MoneyEntryFrame` and a column of option cards. Hooks
 * supply the spendable cash, an old Safe if there is one and the latest deposits; each decides
 * whether its part is shown. Presses leave through the functions in `fundingRoutes`, through the
 * ramp hook inside `LocalCurrencyOption`, or through the callbacks of the caller.
 */
import { formatSpendableUsd } from '@/core/figures';
import { useOldSafe } from '@/core/trading/setup/oldSafe';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { useDepositActivity } from '../../data/depositQueries';
import { MOST_RECENT_DEPOSITS } from '../../data/depositReceipts';
import { RecentDeposits } from '../../receipts/RecentDeposits';
import { openCashDeposits, openDepositFlow, openDepositReceipt, openOldSafeMove } from '../fundingRoutes';
import { useSpendableCash } from '../useSpendableCash';
import { LocalCurrencyOption } from './LocalCurrencyOption';
import { MoneyEntryFrame } from './MoneyEntryFrame';
import { MoneyInOption } from './MoneyInOption';

/**
 * Begins the test ids on this screen. `LocalCurrencyOption` writes the same prefix out for itself,
 * so a change here must be made there too.
 */
const ID = 'predict-funding.entry';

interface PredictFundingEntryScreenProps {
  onClose: () => void;
  /** Without it, cash can't be moved between accounts from here. */
  onMoveBetweenAccounts?: () => void;
}

/** How much cash there is, and the ways to add more. */
export function PredictFundingEntryScreen({
  onClose,
  onMoveBetweenAccounts,
}: PredictFundingEntryScreenProps) {
  const { t } = useTranslation();
  // While the cash is loading or unknown the intro names no amount, so nobody reads a figure that
  // isn't known yet.
  const cash = useSpendableCash();
  // When present, its card stands first and hands the same record to `openOldSafeMove`.
  const oldSafe = useOldSafe();
  // Until the activity has loaded the list is empty, which leaves the whole section of recent
  // deposits out.
  const { data: deposits = [] } = useDepositActivity();
  // `openDepositFlow` pushes a route each time it is called, so the press goes through
  // `runGuarded` with the double-tap interval.
  const depositCrypto = () =>
    runGuarded(DOUBLE_TAP_MS, () => openDepositFlow({ destination: 'polymarket', method: 'transfer' }));
  // In the recent deposits, `onOpen` with a deposit opens its receipt; without one it opens the
  // list of all that went to Cash.
  return (
    <MoneyEntryFrame
      title={t('deposit.add.title', 'Add funds')}
      intro={
        cash.isLoading || cash.isUnknown
          ? t('deposit.add.intro', 'Add to Cash. New funds are available after settlement.')
          : t(
              'deposit.add.introWithCash',
              'Add to Cash · {{amount}} available now. New funds are available after settlement.',
              { amount: formatSpendableUsd(cash.free) },
            )
      }
      onClose={onClose}
      testID={ID}
    >
      {oldSafe && (
        <MoneyInOption
          icon="swap-horizontal-outline"
          title={t('oldSafe.title', 'Move your funds')}
          description={t('oldSafe.found', 'Old Polymarket Safe funds are still there.')}
          onPress={() => runGuarded(DOUBLE_TAP_MS, () => openOldSafeMove(oldSafe))}
          testID={`${ID}.old-safe`}
        />
      )}
      <LocalCurrencyOption />
      <MoneyInOption
        icon="qr-code-outline"
        title={t('deposit.add.crypto', 'Deposit crypto')}
        description={t(
          'deposit.add.cryptoHint',
          'From another wallet or exchange. Available after settlement.',
        )}
        onPress={depositCrypto}
        testID={`${ID}.deposit-crypto`}
      />
      {onMoveBetweenAccounts && (
        <MoneyInOption
          icon="swap-horizontal-outline"
          title={t('deposit.add.transfer', 'Transfer between accounts')}
          description={t('deposit.add.transferHint', 'To a linked account')}
          onPress={onMoveBetweenAccounts}
          testID={`${ID}.move-between-accounts`}
        />
      )}
      {deposits.length > 0 && (
        <RecentDeposits
          balance={t('topup.cash', 'Cash')}
          recent={deposits.slice(0, MOST_RECENT_DEPOSITS)}
          onOpen={(deposit) => (deposit ? openDepositReceipt(deposit) : openCashDeposits())}
        />
      )}
    </MoneyEntryFrame>
  );
}
