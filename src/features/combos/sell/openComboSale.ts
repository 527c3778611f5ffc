import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** A held combo, as its sale takes it. */
export interface ComboSale {
  question: string;
  icon?: string;
  comboPositionId: string;
  /** Of the linked account that holds it; none for the managed one. */
  linkedAccountId?: string;
  legPositionIds: readonly string[];
  /** The picks, whose live prices say when a quote is out of date. */
  legs?: readonly ComboPositionLeg[];
  /** Decimal text. */
  sharesBalance: string;
  shares: number;
  /** Missing while nobody knows it. */
  estimatedValue?: number;
  entryCost?: number;
  potentialPayout?: number;
  avgPrice?: number;
  comboSide: 'YES' | 'NO';
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.COMBO_SELL]: ComboSale;
  }
}

/** Which combo of which account a row shows. */
export const nameHeldCombo = ({ id, comboPositionId, predictionAccount: account }: PredictionPosition) => ({
  comboPositionId: comboPositionId ?? id,
  linkedAccountId: account?.kind === 'linked' ? account.accountId : undefined,
});

/** Names a sale among those of all accounts: two can hold the same combo. */
export const getSaleKey = ({
  comboPositionId,
  linkedAccountId,
}: Pick<ComboSale, 'comboPositionId' | 'linkedAccountId'>): string =>
  linkedAccountId ? `${linkedAccountId}:${comboPositionId}` : comboPositionId;

export const openComboSale = (sale: ComboSale): void =>
  void presentSheet(SHEET_IDS.COMBO_SELL, sale).catch(() => undefined);
