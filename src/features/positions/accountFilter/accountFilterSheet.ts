import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

interface AccountFilterPayload {
  /** Cash in dollars, by what the portfolio can show: "all", "mpc" or a linked account's id. */
  cashBySelection: Readonly<Record<string, number | undefined>>;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER]: AccountFilterPayload;
  }
}

/** Lets the person choose whose positions, history and cash the portfolio shows. */
export const openAccountFilter = (payload: AccountFilterPayload): Promise<void> =>
  presentSheet(SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER, payload);
