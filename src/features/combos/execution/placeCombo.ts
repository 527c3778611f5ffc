import { track, trackFlowStep } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import { decimalAmountToRaw, formatRawAmount } from '@/core/chains/decimalAmounts';
import type { ComboPositionRecord } from '@/core/positions/combos/comboPositions';
import { noteComboTrade } from '@/core/positions/combos/freshCombos';
import { queryClient } from '@/core/query';
import { serverNow } from '@/core/serverClock';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { assertPredictionPurchaseAllowed } from '@/core/trading/selfExclusion';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { t } from '@/ui/language';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { getComboDisplayError, getComboValidationIssues } from '../draft/comboErrors';
import { type ComboDraftPick, comboSelectionKey, sameComboId } from '../draft/comboPick';
import { noteBoughtToken } from './boughtTokens';
import { cancelPendingCombo } from './cancelPendingCombo';
import type { ComboAccount } from './comboAccount';
import { type ComboExecution, TERMINAL_STATUSES } from './comboExecution';
import { comboExecutionQueryKey } from './comboRfq';
import { findSigner } from './findSigner';
import { handOverSignature } from './handOverSignature';
import { useComboPlacementStore } from './placementStore';
import { refreshAfterCombo } from './refreshAfterCombo';
import { requestComboQuote } from './requestComboQuote';
import { takeNextQuote } from './takeNextQuote';
import { keepExecution } from './useComboExecution';

interface ComboPress {
  /** Whose cash it spends: that of the pending execution, or else the one selected for trading. */
  account: ComboAccount;
  /** In dollars, as the ticket shows it. */
  stake: string;
  /** What the picks cost together, if that is known. */
  price: number | null;
  /** The pending execution as the ticket shows it. */
  shown: ComboExecution | undefined;
  /** Its quote is too old, the market has left it, or nobody knows what it was asked for. */
  needsFreshQuote: boolean;
  /** The least that was on screen as to be signed, in dollars: the next quote is signed if it pays that. */
  agreed?: string | undefined;
  /** The screen, for analytics. */
  feature: string;
}

const { getState: readDraft } = useComboBuilderStore;
const { getState: readPlacement, setState: setPlacement } = useComboPlacementStore;

/** The press that runs. Another one does nothing until it has ended. */
let running: WorkOwner | undefined;

/**
 * One press of the review's button: asks for a quote, or signs what is shown. Never throws: a failure is the
 * placement's `lastError`, or stands at the picks.
 */
export async function placeCombo(press: ComboPress): Promise<void> {
  if (running?.isCurrent() || readPlacement().phase === 'canceling') return;
  // Whatever comes back belongs to this person and this draft.
  const owner = noteOwner({ account: () => readDraft().scope });
  running = owner;
  const person = noteOwner();
  const pickCount = readDraft().picks.length;
  const facts = { feature: press.feature, pick_count: pickCount };
  setPlacement({ lastError: null });
  try {
    assertPurchaseAllowed();
    void trackFlowStep('prediction_combo', 'placement_requested', facts);
    readDraft().actions.setNavigationLockActive(true);
    await takeNextStep(press, owner);
  } catch (error) {
    if (!owner.isCurrent()) return;
    void track('flow_failed', { flow: 'prediction_combo', step: 'placement_request', ...facts });
    await showFailure(error, owner, press.feature);
  } finally {
    // Otherwise another press runs by now, or somebody else is signed in.
    if (running === owner && person.isCurrent()) {
      running = undefined;
      setPlacement({ phase: 'idle' });
      if (readDraft().pendingExecutionId === null) {
        readDraft().actions.setNavigationLockActive(false);
        setPlacement({ signer: null });
      }
    }
  }
}

const assertPurchaseAllowed = () => assertPredictionPurchaseAllowed(useAuthStore.getState().user);

async function takeNextStep(press: ComboPress, owner: WorkOwner): Promise<void> {
  const { pendingExecutionId } = readDraft();
  if (pendingExecutionId !== null) {
    if (!press.needsFreshQuote) return signShownQuote(press, owner);
    setPlacement({ phase: 'requesting' });
    if (!(await cancelPendingCombo(owner, press.feature))) return;
    readDraft().actions.setNavigationLockActive(true);
  }
  const asked = await askForQuote(press, owner);
  if (!press.agreed) return;
  const tellChange = (lastError: string) => setPlacement({ lastError });
  const shown = await takeNextQuote(asked, press.agreed, press.account.linkedAccountId, owner, tellChange);
  if (shown) await signShownQuote({ ...press, shown }, owner);
}

async function askForQuote({ account, stake, price }: ComboPress, owner: WorkOwner): Promise<ComboExecution> {
  const gives = toMillionths(stake);
  const selection = comboSelectionKey(readDraft().picks);
  setPlacement({ phase: 'signing' });
  const signer = await findSigner(account, owner);
  setPlacement({ phase: 'requesting' });
  const legPositionIds = readDraft().picks.map(({ comboPositionId }) => comboPositionId);
  const quote = await requestComboQuote(
    {
      account,
      signer,
      onReauthorizing: (isDone) => setPlacement({ phase: isDone ? 'requesting' : 'signing' }),
      onSigner: (renewed) => setPlacement({ signer: renewed }),
    },
    { legPositionIds, direction: 'BUY', side: 'YES', requestedSize: { unit: 'notional', valueE6: gives } },
    owner,
  );
  await keepExecution(quote, account.linkedAccountId);
  owner.assertCurrent();
  // The draft was still free to change. Such a quote is left to lapse: nobody has signed it.
  if (comboSelectionKey(readDraft().picks) !== selection) throw noLongerActive();
  const { setPendingExecutionId } = readDraft().actions;
  setPendingExecutionId(quote.executionId, account.linkedAccountId, formatRawAmount(gives, 6), price);
  return quote;
}

/** A whole number of millionths. A digit too many is rounded, halves up. */
function toMillionths(dollars: string): string {
  const [, whole = '', fraction = ''] = /^(\d*)\.?(\d*)$/.exec(dollars.trim()) ?? [];
  const kept = BigInt(`0${whole}${fraction.slice(0, 6).padEnd(6, '0')}`);
  return String(Number(fraction[6] ?? 0) >= 5 ? kept + 1n : kept);
}

/** Signs exactly what the ticket shows, and hands the signature over. */
async function signShownQuote({ account, shown }: ComboPress, owner: WorkOwner): Promise<void> {
  const { pendingExecutionId: executionId, pendingStake } = readDraft();
  if (!shown?.quote || !shown.payoutUsd || !pendingStake || shown.executionId !== executionId) {
    throw noLongerActive();
  }
  const quoted = { typedData: shown.quote.typedData, legs: shown.legs };
  const { picks } = readDraft();
  let tokenId: bigint | undefined;
  const terms = {
    direction: 'BUY',
    gives: decimalAmountToRaw(pendingStake, 6),
    gets: decimalAmountToRaw(shown.payoutUsd, 6),
    picks,
    onToken(token: bigint) {
      tokenId = token;
    },
  } as const;

  setPlacement({ phase: 'signing' });
  const signer = await findSigner(account, owner);
  const { signComboQuote } = await import('./comboSigner');
  const signature = await owner.settle(signComboQuote(signer, quoted, account, terms));
  assertStillPending(executionId, account);
  assertPurchaseAllowed();

  setPlacement({ phase: 'submitting' });
  const { linkedAccountId, makerAddress } = account;
  const positionIds = picks.map(({ comboPositionId }) => comboPositionId);
  if (tokenId !== undefined) {
    noteBoughtToken(makerAddress, tokenId, positionIds);
    noteComboTrade(String(tokenId), describeBought(tokenId, picks, pendingStake, shown.payoutUsd));
  }
  readDraft().actions.notePendingSignature();
  const accepted = await handOverSignature(executionId, signature, linkedAccountId, owner);
  const draft = readDraft();
  // Somebody may have seen its end before this answer came.
  if (accepted && draft.pendingExecutionId === executionId) {
    draft.actions.setPendingExecutionId(accepted.executionId, linkedAccountId, pendingStake);
    draft.actions.notePendingSignature();
  }
  setPlacement({ signer: null });
  refreshAfterCombo();
}

/** As the venue will list it. Until it says what the combo is worth, that is what it has cost. */
function describeBought(
  tokenId: bigint,
  picks: readonly ComboDraftPick[],
  stake: string,
  payout: string,
): ComboPositionRecord {
  return {
    comboPositionId: String(tokenId),
    status: 'OPEN',
    sharesBalance: payout,
    avgPrice: Number(stake) / Number(payout),
    entryCostUsdc: Number(stake),
    currentValueUsdc: Number(stake),
    openedAt: new Date(serverNow()).toISOString(),
    legs: picks.map(({ comboPositionId, conditionId, side, display }) => ({
      positionId: comboPositionId,
      side,
      outcome: display.outcomeLabel,
      status: 'OPEN',
      price: display.indicativePrice,
      market: {
        conditionId,
        title: display.marketTitle,
        slug: display.marketSlug,
        imageUrl: display.imageUrl,
        sportsGameId: display.gameId,
        event: { eventTitle: display.eventTitle },
      },
    })),
  };
}

/** The wallet may take its time to sign. Meanwhile the attempt can have ended. */
function assertStillPending(executionId: string, { linkedAccountId }: ComboAccount): void {
  const { pendingExecutionId, pendingLinkedAccountId } = readDraft();
  const key = comboExecutionQueryKey(executionId, linkedAccountId);
  const { status = '', error } = queryClient.getQueryData<ComboExecution>(key) ?? {};
  const isPending = pendingExecutionId === executionId && pendingLinkedAccountId === linkedAccountId;
  if (isPending && !TERMINAL_STATUSES.has(status)) return;
  if (error?.message) throw new Error(error.message);
  if (status === 'quote_expired' || status === 'signature_expired') {
    throw new Error(t('combo.quote.expired', 'Quote expired. Request a fresh Combo quote.'));
  }
  throw noLongerActive();
}

const noLongerActive = () =>
  new Error(t('combo.quote.inactive', 'This Combo attempt is no longer active. Request a fresh quote.'));

async function showFailure(error: unknown, owner: WorkOwner, feature: string): Promise<void> {
  const issues = getComboValidationIssues(error);
  const { picks, actions } = readDraft();
  actions.applyExecutionIssues(issues);
  const namesPick = issues.some(({ conditionIds }) =>
    conditionIds.some((id) => picks.some(({ conditionId }) => sameComboId(conditionId, id))),
  );
  // What picks have to be changed for stands at them, or above the ticket, until they are.
  const isShown = namesPick || (issues.length > 0 && readDraft().validationStatus === 'invalid');
  if (!isShown) {
    // The end of the execution may have said already what went wrong.
    const lastError =
      readPlacement().lastError ??
      getComboDisplayError(error, t('combo.placementFailed', 'Combo placement failed.'));
    setPlacement({ lastError, agreed: null });
  }
  // Neither a refused combo nor a wrong quote can be signed any more.
  if (issues.length === 0 && !(error instanceof NotReviewedError)) return;
  await cancelPendingCombo(owner, feature).catch(() => undefined);
}
