import type { Translate } from '@/ui/language';
import type { DepositOption } from '../data/depositOptions';

/** What one balance can receive: funds to spend, and positions that move as they are. */
export interface GroupedDepositOptions {
  cash: DepositOption[];
  position: DepositOption[];
}

export type AssetListItem =
  | { type: 'section'; id: keyof GroupedDepositOptions; title: string }
  | { type: 'option'; option: DepositOption };

export const groupDepositOptions = (options: readonly DepositOption[]): GroupedDepositOptions => ({
  cash: options.filter(({ kind }) => kind === 'cash'),
  position: options.filter(({ kind }) => kind === 'position'),
});

/** The groups that hold something, under their titles. */
export function assetGroups({ cash, position }: GroupedDepositOptions, balance: string, t: Translate) {
  const groups = [
    {
      id: 'cash',
      title: t('deposit.assets.cash', 'Receive spendable {{balance}} funds', { balance }),
      options: cash,
    },
    {
      id: 'position',
      title: t('deposit.assets.position', 'Transfer an existing position (advanced)'),
      options: position,
    },
  ] as const;
  return groups.filter(({ options }) => options.length > 0);
}
