import { useAuthStore } from '@/core/auth/authStore';
import { decimalAmountToRaw } from '@/core/chains/decimalAmounts';
import { noteComboTrade } from '@/core/positions/combos/freshCombos';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { t } from '@/ui/language';
import { getComboDisplayError } from '../draft/comboErrors';
import { cancelExecution } from '../execution/cancelExecution';
import type { ComboAccount } from '../execution/comboAccount';
import {
  type ComboExecution,
  SIGNABLE_STATUSES,
  shouldRefreshComboQuote,
  UNFILLED_TERMINAL_STATUSES,
  UNSIGNED_STATUSES,
} from '../execution/comboExecution';
import { findSigner } from '../execution/findSigner';
import { handOverSignature } from '../execution/handOverSignature';
import { cutToMillionths } from '../execution/millionths';
import { useComboPlacementStore } from '../execution/placementStore';
import { refreshAfterCombo } from '../execution/refreshAfterCombo';
import { requestComboQuote } from '../execution/requestComboQuote';
import { takeNextQuote } from '../execution/takeNextQuote';
import { keepExecution } from '../execution/useComboExecution';
import {
  endSale,
  keepSale,
  type PendingSale,
  releaseLostSale,
  saleFailed,
  showSaleProblem,
  useComboSaleStore,
} from './comboSales';
import { type ComboSale, getSaleKey } from './openComboSale';

export type SoldCombo = Pick<
  ComboSale,
  'comboPositionId' | 'linkedAccountId' | 'legPositionIds' | 'legs' | 'sharesBalance' | 'comboSide'
>;

interface SalePress {
  sale: SoldCombo;
  /** Who holds the combo; null while there is no account. */
  account: ComboAccount | null;
  /** The pending sale as the sheet shows it. */
  shown: ComboExecution | undefined;
  /** What its picks are worth together, if that is known. */
  price: number | null;
  /** The quote is too old, or the market has left it. */
  needsFreshQuote: boolean;
  /** The least that was on the sheet as to be signed, in dollars: the next quote is signed if it brings that. */
  agreed?: string | undefined;
}

const MIN_LEGS = 2;

const { getState: readSales, setState: setSales } = useComboSaleStore;
const readWallet = () => useAuthStore.getState().user?.polymarketProxyAddress;

/** The step that runs. Another press does nothing until it has ended. */
let running: WorkOwner | undefined;

/** One confirmation: the first asks what the combo fetches, the next signs exactly that. Never throws. */
export async function confirmComboSale(press: SalePress): Promise<void> {
  const { sale, account } = press;
  if (!account) {
    toasts.error(t('combo.sell.setUp', 'Set up Polymarket trading before selling Combos.'));
    return;
  }
  if (sale.legPositionIds.length < MIN_LEGS || cutToMillionths(sale.sharesBalance) === '0') {
    toasts.error(t('combo.sell.notReady', 'Combo position is not ready to sell.'));
    return;
  }
  if (running?.isCurrent()) return;
  // Whatever comes back belongs to this person and this account.
  const owner = noteOwner({ account: readWallet });
  running = owner;
  const person = noteOwner();
  setSales({ problem: null });
  try {
    await takeNextStep({ ...press, account }, owner);
  } catch (error) {
    if (!owner.isCurrent()) return;
    showSaleProblem(getSaleKey(sale), getComboDisplayError(error, saleFailed()));
    if (error instanceof NotReviewedError) await cancelQuote(sale, owner).catch(() => undefined);
  } finally {
    // Otherwise another press runs by now, or somebody else is signed in.
    if (running === owner && person.isCurrent()) {
      running = undefined;
      setSales({ phase: 'idle' });
      // Kept only from a quote to its signature.
      if (!isUnsigned(sale)) useComboPlacementStore.setState({ signer: null });
    }
  }
}

const readPending = (sale: SoldCombo): PendingSale | undefined => readSales().pending[getSaleKey(sale)];
const isUnsigned = (sale: SoldCombo) => readPending(sale)?.isSigned === false;

type Step = SalePress & { account: ComboAccount };

async function takeNextStep(step: Step, owner: WorkOwner): Promise<void> {
  const { sale, shown, agreed } = step;
  const pending = readPending(sale);
  if (pending) {
    // It is being sold, or nobody knows.
    if (shown?.executionId !== pending.executionId || !UNSIGNED_STATUSES.has(shown.status)) return;
    const isReady =
      SIGNABLE_STATUSES.has(shown.status) &&
      !shouldRefreshComboQuote(shown.quote, shown.status) &&
      !step.needsFreshQuote;
    if (isReady && shown.payoutUsd) {
      return signShownQuote(step, pending, owner);
    }
    setSales({ phase: 'requesting' });
    if (!(await cancelQuote(sale, owner))) return;
  }
  const asked = await askForQuote(step, owner);
  const tellChange = (message: string) => setSales({ problem: { saleKey: getSaleKey(sale), message } });
  const next =
    agreed && (await takeNextQuote(asked, agreed, step.account.linkedAccountId, owner, tellChange));
  const renewed = readPending(sale);
  if (next && renewed) await signShownQuote({ ...step, shown: next }, renewed, owner);
}

async function askForQuote({ sale, account, price }: Step, owner: WorkOwner): Promise<ComboExecution> {
  const { legPositionIds, comboSide: side } = sale;
  const { linkedAccountId } = account;
  const shares = cutToMillionths(sale.sharesBalance);
  setSales({ phase: 'signing' });
  const signer = await findSigner(account, owner);
  setSales({ phase: 'requesting' });
  const quote = await requestComboQuote(
    {
      account,
      signer,
      onReauthorizing: (isDone) => setSales({ phase: isDone ? 'requesting' : 'signing' }),
    },
    {
      legPositionIds: [...legPositionIds],
      direction: 'SELL',
      side,
      requestedSize: { unit: 'shares', valueE6: shares },
    },
    owner,
  );
  await keepExecution(quote, linkedAccountId);
  owner.assertCurrent();
  keepSale(getSaleKey(sale), {
    executionId: quote.executionId,
    shares,
    price: price ?? undefined,
    isSigned: false,
    linkedAccountId: linkedAccountId ?? undefined,
  });
  return quote;
}

/** Signs exactly what the sheet shows, and hands the signature over. */
async function signShownQuote(
  { sale, account, shown }: Step,
  pending: PendingSale,
  owner: WorkOwner,
): Promise<void> {
  if (!shown?.quote || !shown.payoutUsd) return;
  const quoted = { typedData: shown.quote.typedData, legs: shown.legs };
  const terms = {
    direction: 'SELL',
    gives: pending.shares,
    gets: decimalAmountToRaw(shown.payoutUsd, 6),
    held: { positionId: sale.comboPositionId, legPositionIds: sale.legPositionIds },
  } as const;

  setSales({ phase: 'signing' });
  const signer = await findSigner(account, owner);
  const { signComboQuote } = await import('../execution/comboSigner');
  const signature = await owner.settle(signComboQuote(signer, quoted, account, terms));
  const isPending = () => readPending(sale)?.executionId === pending.executionId;
  // The wallet may take its time to sign.
  if (!isPending()) throw new Error(t('combo.sell.expired', 'The quote has run out. Get a fresh one.'));

  setSales({ phase: 'submitting' });
  const { executionId } = pending;
  const keep = (changes: Partial<PendingSale>) => {
    // Somebody may have seen its end by now.
    if (isPending()) keepSale(getSaleKey(sale), { ...pending, ...changes });
  };
  // Noted before it leaves: the end can be read before the signature is answered, and then it has to be told.
  keep({ isSigned: true });
  noteComboTrade(sale.comboPositionId);
  let accepted: ComboExecution | undefined;
  try {
    accepted = await handOverSignature(executionId, signature, account.linkedAccountId, owner);
  } catch (refusal) {
    if (owner.isCurrent()) keep({ isSigned: false });
    throw refusal;
  }
  keep({ isSigned: true, executionId: accepted?.executionId ?? executionId });
  refreshAfterCombo();
}

/** False when it is too late, because a signature is being worked on. */
async function cancelQuote(sale: SoldCombo, owner: WorkOwner): Promise<boolean> {
  const pending = readPending(sale);
  if (!pending) return true;
  const last = await cancelExecution(pending.executionId, pending.linkedAccountId ?? null, owner);
  if (!last) {
    releaseLostSale(getSaleKey(sale), pending.executionId);
    return false;
  }
  endSale(getSaleKey(sale), last);
  return UNFILLED_TERMINAL_STATUSES.has(last.status);
}
