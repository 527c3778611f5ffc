import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { ChainReference } from '../chainCatalog';

/** What the receive sheet shows first. */
export interface ReceiveCryptoPayload {
  /** Default: Solana. */
  chain?: ChainReference;
  /** The token that the person means to receive. The symbol wins. */
  tokenSymbol?: string;
  tokenName?: string;
  /** Lets the person choose another chain. */
  showChainSelection?: boolean;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.RECEIVE_CRYPTO]: ReceiveCryptoPayload;
  }
}
