import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

interface TradingAccountPickerPayload {
  /** Runs when the sheet has closed. Without it the button that adds funds is disabled. */
  onAddFunds?: () => void;
}

export interface AccountTransferPayload {
  /** Where the cash comes from; null for the managed account. */
  source: LinkedPredictionAccount | null;
  /** The source's cash as decimal text, to show until the sheet has read it itself. */
  balance?: string | null;
  /** The account that is chosen first. */
  destinationId?: string;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.TRADING_ACCOUNT_PICKER]: TradingAccountPickerPayload;
    [SHEET_IDS.ACCOUNT_TRANSFER]: AccountTransferPayload;
  }
}

/** Lets the person choose the account that new trades use. */
export const openTradingAccountPicker = (payload: TradingAccountPickerPayload = {}): Promise<void> =>
  presentSheet(SHEET_IDS.TRADING_ACCOUNT_PICKER, payload);

/** Lets the person move cash from one of their prediction accounts to another. */
export const openAccountTransfer = (payload: AccountTransferPayload): Promise<void> =>
  presentSheet(SHEET_IDS.ACCOUNT_TRANSFER, payload);

/** Adds funds to a linked account: they come from the managed one. */
export const openAccountFunding = ({ accountId }: LinkedPredictionAccount): Promise<void> =>
  openAccountTransfer({ source: null, destinationId: accountId });
