import * as v from 'valibot';
import { BaseUnits, FilledText, validValues } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';
import { showErrorToast, showInfoToast, showSuccessToast } from '@/core/toasts';
import { formatUsd } from '@/features/market/texts/priceTexts';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { type ComboExecution, UNFILLED_TERMINAL_STATUSES } from '../execution/comboExecution';
import { type ComboPhase, useComboPlacementStore } from '../execution/placementStore';
import { refreshAfterCombo } from '../execution/refreshAfterCombo';
import { closeSoldSheets } from './closeSoldSheets';

const PendingSale = v.object({
  executionId: FilledText,
  /** What the quote was asked for, in millionths. */
  shares: BaseUnits,
  /** Somebody may be working on a signature. */
  isSigned: v.boolean(),
});
export type PendingSale = v.InferOutput<typeof PendingSale>;

interface ComboSales {
  /** By combo position id: sales from their quote to their end, also over a restart. */
  pending: Record<string, PendingSale>;
  /** Of the step that runs; there is one at a time. */
  phase: ComboPhase;
  /** Why the last step or sale failed, for people. */
  problem: { comboPositionId: string; message: string } | null;
}

export const useComboSaleStore = createPersonStore<ComboSales>(
  () => ({ pending: {}, phase: 'idle', problem: null }),
  {
    name: 'prediction-combo-sales',
    pick: ({ pending }) => ({ pending }),
    schema: v.object({ pending: validValues(PendingSale) }),
  },
);
const { getState: readSales, setState: setSales } = useComboSaleStore;

export function keepSale(comboPositionId: string, sale: PendingSale): void {
  setSales(({ pending }) => ({ pending: { ...pending, [comboPositionId]: sale } }));
}

function dropSale(comboPositionId: string): void {
  const { [comboPositionId]: _ended, ...pending } = readSales().pending;
  setSales({ pending });
  useComboPlacementStore.setState({ signer: null });
}

export function showSaleProblem(comboPositionId: string, message: string): void {
  setSales({ problem: { comboPositionId, message } });
  showErrorToast(message, { maxLines: 3 });
}

export const saleFailed = () => t('combo.sell.failed', 'Combo sell failed.');

/** Deals with the end of a sale. The app may see it from several places: who comes first does it. */
export function endSale(comboPositionId: string, execution: ComboExecution): void {
  const { pending, phase } = readSales();
  const sale = pending[comboPositionId];
  const { executionId, status, payoutUsd, error } = execution;
  if (sale?.executionId !== executionId) return;
  if (status === 'confirmed') {
    dropSale(comboPositionId);
    showSuccessToast(
      payoutUsd
        ? t('combo.sell.soldFor', 'Combo sold for {{amount}}', { amount: formatUsd(Number(payoutUsd)) })
        : t('combo.sell.sold', 'Combo sold'),
    );
    haptics.success();
    refreshAfterCombo();
    closeSoldSheets(comboPositionId).catch(() => undefined);
    return;
  }
  if (!UNFILLED_TERMINAL_STATUSES.has(status)) return;
  dropSale(comboPositionId);
  // Nobody waits for a quote that lapses unsigned, or that gives way to a fresh one.
  const hasLapsed = ['quote_expired', 'signature_expired', 'canceled'].includes(status);
  if (hasLapsed && (!sale.isSigned || phase === 'requesting')) return;
  showSaleProblem(comboPositionId, error?.message ?? saleFailed());
}

/** The backend knows the sale no more, so nobody can say whether the shares are sold. */
export function releaseLostSale(comboPositionId: string, executionId: string): void {
  if (readSales().pending[comboPositionId]?.executionId !== executionId) return;
  dropSale(comboPositionId);
  refreshAfterCombo();
  const message = t(
    'combo.sell.lost',
    'This sale can no longer be followed. Look at your positions before you sell again.',
  );
  setSales({ problem: { comboPositionId, message } });
  showInfoToast(message);
}
