import { formatRawAmount, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { backspaceVisibleNumericInput, formatNumberToMaxDecimals } from '@/ui/inputs/amountText';
import { uiToRaw } from '../convert/convertQuote';
import type { TransferEndpoint } from '../kit/TransferActionModal';
import type { DepositSource } from './useDepositSources';

/** What somebody has entered on the deposit sheet. */
export interface DepositForm {
  platform: PredictionPlatform;
  selectedToken?: DepositSource;
  /** As it was typed. */
  amountInput: string;
  focusedPanel: TransferEndpoint;
  isKeyboardDismissed: boolean;
}

export const startDepositForm = (
  platform: PredictionPlatform,
  selectedToken: DepositSource | undefined,
): DepositForm => ({
  platform,
  selectedToken,
  amountInput: '',
  focusedPanel: 'source',
  isKeyboardDismissed: false,
});

/** The form as it counts now: what was entered for another venue is gone, and there is a token as soon as one is known. */
export function normalizeDepositForm(
  form: DepositForm,
  platform: PredictionPlatform,
  defaultToken: DepositSource | undefined,
): DepositForm {
  if (form.platform !== platform) return startDepositForm(platform, defaultToken);
  return form.selectedToken || !defaultToken ? form : { ...form, selectedToken: defaultToken };
}

/** So many decimals can be entered of a token. */
export const getInputDecimals = ({ decimals }: Pick<DepositSource, 'decimals'>): number =>
  Math.min(decimals, 6);

/** The amount after a key. A key that can't follow changes nothing. */
export function typeDepositKey(amount: string, key: string, decimals: number): string {
  if (key === '.') return amount.includes('.') ? amount : `${amount}.`;
  const fraction = amount.split('.')[1];
  return fraction !== undefined && fraction.length >= decimals ? amount : amount + key;
}

/** `isInCents`: the screen shows two decimals of it. */
export const deleteDepositKey = (amount: string, isInCents: boolean): string =>
  isInCents ? backspaceVisibleNumericInput(amount, 2) : amount.slice(0, -1);

/** What can be paid in of a token, in whole units, when so many coins must stay for the fee. */
export function getSpendable({ quantityRaw, decimals }: DepositSource, reserve: number): string | undefined {
  if (quantityRaw === undefined) return undefined;
  // Rounded up, so that the fee is covered.
  const kept = reserve > 0 ? BigInt(uiToRaw(legacyNumberToDecimalString(reserve) ?? '0', decimals)) + 1n : 0n;
  const left = BigInt(quantityRaw) - kept;
  return left > 0n ? formatRawAmount(left, decimals) : '0';
}

/** All that can be paid in, as a text to enter; empty when there is nothing. */
export function getMaxInput(spendable: string, decimals: number): string {
  const max = formatNumberToMaxDecimals(spendable, decimals);
  return max === '0' ? '' : max;
}
