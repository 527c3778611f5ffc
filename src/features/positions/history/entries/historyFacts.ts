import type { HistoryFact } from '../historyEntry';
import { finite, historyCents, historyMoney, historyNumber } from '../historyTexts';

type MaybeNumber = number | null | undefined;

export const sharesFact = (shares: MaybeNumber, label = 'Shares'): HistoryFact => ({
  label,
  value: historyNumber(shares),
  number: finite(shares),
  isPrivate: true,
});

export const priceFact = (price: MaybeNumber, label = 'Fill price'): HistoryFact => ({
  label,
  value: historyCents(price),
  number: finite(Number(((price ?? Number.NaN) * 100).toFixed(4))),
});

export const moneyFact = (label: string, amount: MaybeNumber): HistoryFact => ({
  label,
  value: historyMoney(amount),
  number: finite(amount),
  isPrivate: true,
});

export const textFact = (label: string, value: string | undefined): HistoryFact[] =>
  value ? [{ label, value }] : [];
