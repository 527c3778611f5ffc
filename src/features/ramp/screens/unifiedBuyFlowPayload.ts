import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { BuyFlowOptions } from '../buy/buyFlowTypes';

/** What the buy sheet starts with. */
export type UnifiedBuyFlowPayload = Pick<
  BuyFlowOptions,
  'initialTokenSymbol' | 'initialTokenAddress' | 'initialChain' | 'initialProvider' | 'initialPaymentMethodId'
>;

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.UNIFIED_BUY_FLOW]: UnifiedBuyFlowPayload;
  }
}
