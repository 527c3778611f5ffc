import * as v from 'valibot';
import { formatUsd } from '@/core/figures';
import { BaseUnits, FilledText, maybe, validValues } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';
import { toasts } from '@/core/toasts';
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
  /** What the picks were worth together then, if that was known. */
  price: maybe(v.number()),
  /** Somebody may be working on a signature. */
  isSigned: v.boolean(),
  /** Of the linked account that sells; none for the managed one. */
  linkedAccountId: maybe(FilledText),
});
export type PendingSale = v.InferOutput<typeof PendingSale>;

interface ComboSales {
  /** By `getSaleKey`: sales from their quote to their end, also over a restart. */
  pending: Record<string, PendingSale>;
  /** Of the step that runs; there is one at a time. */
  phase: ComboPhase;
  /** Why the last step or sale failed, for people. */
  problem: { saleKey: string; message: string } | null;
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

export function keepSale(saleKey: string, sale: PendingSale): void {
  setSales(({ pending }) => ({ pending: { ...pending, [saleKey]: sale } }));
}

/** `keepsAgreed`: its quote has only run out, or given way to the next. */
function dropSale(saleKey: string, keepsAgreed = false): void {
  const { [saleKey]: _ended, ...pending } = readSales().pending;
  setSales({ pending });
  useComboPlacementStore.setState({ signer: null, ...(!keepsAgreed && { agreed: null }) });
}

export function showSaleProblem(saleKey: string, message: string): void {
  setSales({ problem: { saleKey, message } });
  useComboPlacementStore.setState({ agreed: null });
  toasts.error(message, { maxLines: 3 });
}

export const saleFailed = () => t('combo.sell.failed', 'Combo sell failed.');

/** Sales that were told. Their sheets still name them while they close. */
const told = new Set<string>();

/** Deals with the end of a sale. The app may see it from several places: who comes first does it. */
export function endSale(saleKey: string, execution: ComboExecution): void {
  const { pending, phase } = readSales();
  const sale = pending[saleKey];
  const { executionId, status, payoutUsd, error } = execution;
  if (sale?.executionId !== executionId || told.has(executionId)) return;
  if (status === 'confirmed') {
    told.add(executionId);
    toasts.success(
      payoutUsd
        ? t('combo.sell.soldFor', 'Combo sold for {{amount}}', { amount: formatUsd(Number(payoutUsd)) })
        : t('combo.sell.sold', 'Combo sold'),
    );
    haptics.success();
    refreshAfterCombo();
    void closeSoldSheets(saleKey)
      .catch(() => undefined)
      .then(() => {
        if (readSales().pending[saleKey]?.executionId === executionId) dropSale(saleKey);
      });
    return;
  }
  if (!UNFILLED_TERMINAL_STATUSES.has(status)) return;
  // Nobody waits for a quote that lapses unsigned, or that gives way to a fresh one.
  const hasLapsed = ['quote_expired', 'signature_expired', 'canceled'].includes(status);
  const isQuiet = hasLapsed && (!sale.isSigned || phase === 'requesting');
  dropSale(saleKey, isQuiet);
  if (isQuiet) return;
  showSaleProblem(saleKey, error?.message ?? saleFailed());
}

/** The backend knows the sale no more, so nobody can say whether the shares are sold. */
export function releaseLostSale(saleKey: string, executionId: string): void {
  if (readSales().pending[saleKey]?.executionId !== executionId) return;
  dropSale(saleKey);
  refreshAfterCombo();
  const message = t(
    'combo.sell.lost',
    'This sale can no longer be followed. Look at your positions before you sell again.',
  );
  setSales({ problem: { saleKey, message } });
  toasts.info(message);
}
