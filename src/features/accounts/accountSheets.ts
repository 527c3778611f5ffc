import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionAccountStore,
} from '@/core/trading/linked/linkedAccountStore';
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
  /** The earlier move that the person wants to look at. */
  moveKey?: string;
  /** What the cash is moved for. It is offered once the cash has arrived, or when there is none left to move. */
  next?: { label: string; open: () => void };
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

/** Whether this device holds the account's key; undefined while nobody has looked. Without it, nothing can be spent. */
const hasKeyOf = ({ accountId }: LinkedPredictionAccount): boolean | undefined =>
  useLinkedPredictionAccountStore.getState().signerAvailability[accountId];

const ignore = () => undefined;

/** Adds funds to a linked account: they come from the managed one. */
export function openAccountFunding(account: LinkedPredictionAccount): void {
  const { accountId } = account;
  const hasKey = hasKeyOf(account);
  if (hasKey === undefined) void openTradingAccountPicker().catch(ignore);
  else if (hasKey) void openAccountTransfer({ source: null, destinationId: accountId }).catch(ignore);
  else openLinkedPredictionAccountRecovery(accountId);
}

/** Takes the cash of a linked account to the managed one, from where it can leave: `next` leads on. */
export function openMoveToNuvra(
  account: LinkedPredictionAccount,
  next: AccountTransferPayload['next'],
): void {
  const transfer = { source: account, destinationId: MANAGED_ACCOUNT_ID, next };
  if (hasKeyOf(account) === false) openLinkedPredictionAccountRecovery(account.accountId);
  else void openAccountTransfer(transfer).catch(ignore);
}
