import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** A held combo, as its sale takes it. */
export interface ComboSale {
  question: string;
  icon?: string;
  comboPositionId: string;
  legPositionIds: readonly string[];
  /** Decimal text. */
  sharesBalance: string;
  shares: number;
  estimatedValue: number;
  entryCost: number;
  potentialPayout?: number;
  avgPrice?: number;
  comboSide: 'YES' | 'NO';
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.COMBO_SELL]: ComboSale;
  }
}

export const openComboSale = (sale: ComboSale): void =>
  void presentSheet(SHEET_IDS.COMBO_SELL, sale).catch(() => undefined);
