import type { Sandbox } from '../../sandbox.ts';
import { type Habit, hasHabit } from '../money/habits.ts';
import type { RampMethod, RampProvider } from './rampCatalogue.ts';

/** What a purchase costs, as its provider charges it and tells of it. */
export interface RampFees {
  /** Taken out of what was entered: the rest buys the crypto. */
  kept: number;
  /** Paid beside it. */
  onTop: number;
  listed: readonly { type: 'provider' | 'network' | 'partner'; amount: string; currency: string }[];
  /** In the money of the payment; absent where a fee is in coins. */
  total?: string;
  /** Not every provider lists all that it takes. */
  isComplete: boolean;
}

interface Purchase {
  provider: RampProvider;
  method: RampMethod;
  fiatAmount: number;
  fiatCurrency: string;
}

const NETWORK_FEE = 0.4;
const NETWORK_FEE_IN_COINS = { type: 'network', amount: '0.0027', currency: 'SOL' } as const;
/** What is taken of a payment where not all fees are listed. */
const UNLISTED = 0.3;
/** Their checkouts inside the app have no word for further fees. */
const LIST_ALL: readonly RampProvider[] = ['moonpay', 'coinbase'];

/** In whole cents. What lies between them is the provider's. */
const inCents = (amount: number) => (Math.ceil(amount * 100 - 1e-6) / 100).toFixed(2);

/** `isCostly` takes a quarter of the payment, and says so. */
export function feesOf(sandbox: Sandbox, purchase: Purchase, isCostly: boolean): RampFees {
  const { provider, method, fiatAmount, fiatCurrency: currency } = purchase;
  const has = (habit: Habit) =>
    !isCostly && hasHabit(sandbox, habit, `${provider} ${method.id} ${fiatAmount} ${currency}`);
  const fee = fiatAmount * (isCostly ? 0.25 : method.fee);
  const onTop = has('card-fee-on-top') ? NETWORK_FEE : 0;
  const isInCoins = onTop > 0 && has('network-fee-in-coins');
  const isComplete = LIST_ALL.includes(provider) || !has('card-fees-not-all-listed');
  const inMoney = (type: 'provider' | 'network' | 'partner', amount: string) => ({ type, amount, currency });
  return {
    kept: Number((isComplete ? fee : fiatAmount * UNLISTED).toFixed(2)),
    onTop,
    listed: [
      ...(has('card-fees-rounded-apart')
        ? [inMoney('provider', inCents(fee * 0.7)), inMoney('partner', inCents(fee * 0.3))]
        : [inMoney('provider', fee.toFixed(2))]),
      ...(isInCoins ? [NETWORK_FEE_IN_COINS] : onTop > 0 ? [inMoney('network', onTop.toFixed(2))] : []),
    ],
    ...(!isInCoins && { total: (fee + onTop).toFixed(2) }),
    isComplete,
  };
}
