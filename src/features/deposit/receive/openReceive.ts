import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** Shows the addresses of the person's own wallet, for a chain that they choose. */
export const openReceive = () =>
  void presentSheet(SHEET_IDS.RECEIVE_CRYPTO, { showChainSelection: true }).catch(() => undefined);
