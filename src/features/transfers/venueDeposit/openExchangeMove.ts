import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { UntoldMove } from '../untoldMoves';
import type { ExchangeMove } from './exchangeMoves';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.EXCHANGE_MOVE]: { untold: UntoldMove<ExchangeMove> };
  }
}

/** Shows where the money of a move within the exchange is, after its own screen was closed. */
export function openExchangeMove(untold: UntoldMove<ExchangeMove>): void {
  presentSheet(SHEET_IDS.EXCHANGE_MOVE, { untold }).catch(() => undefined);
}
