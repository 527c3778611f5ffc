import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { trackFilterChange, trackFlowStep } from '@/core/analytics';
import { useBalanceRefresh } from '@/core/assets/portfolio/balanceRefresh';
import { compareDecimalStrings } from '@/core/chains/decimalAmounts';
import { platformDepositConfig } from '@/features/deposit/entry/depositDestinations';
import { openDepositFlow } from '@/features/deposit/entry/fundingRoutes';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { useBridgeableTokens } from '@/features/deposit/entry/useBridgeableTokens';
import { leaveFor } from '@/frame/leaveFor';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { haptics } from '@/ui/haptics';
import { useDebounce } from '@/ui/keyboard/useDebounce';
import { computeGasReserve } from '../gasReserve';
import { useQuoteRenewal } from '../relay/useQuoteRenewal';
import {
  type DepositForm,
  deleteDepositKey,
  getInputDecimals,
  getMaxInput,
  getSpendable,
  normalizeDepositForm,
  startDepositForm,
  typeDepositKey,
} from './depositForm';
import { summarizeDepositQuote } from './depositQuote';
import { useDepositFlow } from './useDepositFlow';
import { useDepositSources } from './useDepositSources';

export interface DepositRequest {
  /** The token to begin with. */
  tokenAddress?: string;
  platform?: PredictionPlatform;
  /** Another account of the person's than the one on the venue. */
  recipientOverride?: string;
  onClose: () => void;
}

const PLATFORMS = Object.keys(platformDepositConfig) as PredictionPlatform[];
const CONTEXT = { feature: 'predict', deposit_context: 'prediction' };
const DOLLARS = ['USDC', 'USDC.e', 'USDT', 'pUSD'];

/** What is paid into which venue, and the quote for it. */
export function useDepositForm({
  tokenAddress,
  platform: requested = 'polymarket',
  recipientOverride,
  onClose,
}: DepositRequest) {
  const [platform, setPlatform] = useState(requested);
  const { refreshBalances } = useBalanceRefresh();
  const { sources, isLoading, hasFailed } = useDepositSources(platform);
  const asked = sources.find(({ address }) => address.toLowerCase() === tokenAddress?.toLowerCase());
  // What was asked for may still come.
  const defaultToken = asked ?? (tokenAddress && isLoading ? undefined : sources[0]);
  const [stored, setStored] = useState(() => startDepositForm(platform, defaultToken));
  const form = normalizeDepositForm(stored, platform, defaultToken);
  const change = (next: Partial<DepositForm>) =>
    setStored((latest) => ({ ...normalizeDepositForm(latest, platform, defaultToken), ...next }));
  // With what is held by now.
  const token = sources.find(({ id }) => id === form.selectedToken?.id) ?? form.selectedToken;
  const { amountInput } = form;

  const { getReceivingAddress } = useBridgeableTokens();
  const flow = useDepositFlow({
    getWalletAddress: getReceivingAddress,
    recipientAddress: recipientOverride,
    platform,
  });
  const isConfirmed = flow.isExecuting || flow.submitted !== undefined || flow.isReadyOnExchange;
  useQuoteRenewal(isConfirmed ? undefined : flow.quote, () =>
    flow.getQuote(token, amountInput, { isRenewal: true }),
  );

  const resume = useEffectEvent(() => void flow.resume());
  // biome-ignore lint/correctness/useExhaustiveDependencies: each venue has deposits of its own
  useEffect(() => {
    if (flow.recipient) resume();
  }, [flow.recipient, platform]);

  const reserve = useQuery({
    queryKey: ['gas-reserve', token?.chainID, token?.address],
    queryFn: () => computeGasReserve({ ...token, is_native: token?.isNative }),
    enabled: token !== undefined,
  });
  const spendable = token && reserve.data !== undefined ? getSpendable(token, reserve.data) : undefined;
  const decimals = token ? getInputDecimals(token) : 0;
  const maxInput = spendable === undefined ? '' : getMaxInput(spendable, decimals);
  const isShort =
    spendable === '0' ||
    (spendable !== undefined && compareDecimalStrings(amountInput.replace(/\.$/, ''), spendable) === 1);
  /** All of a dollar balance is shown to the cent, like every other amount of dollars. */
  const isInCents = amountInput !== '' && amountInput === maxInput && DOLLARS.includes(token?.symbol ?? '');

  const settled = useDebounce(amountInput, 500);
  const preview = useQuery({
    queryKey: ['relay', 'deposit-preview', platform, token?.id, settled],
    queryFn: async () => (await flow.previewQuote(token, settled)) ?? null,
    enabled: flow.step === 'select' && settled === amountInput && Number(settled) > 0 && !isShort,
    staleTime: 20_000,
    retry: false,
  });
  const summary =
    flow.quote ?? (flow.step === 'select' && settled === amountInput ? preview.data : undefined);

  const report = (step: string, extra?: object) =>
    void trackFlowStep('deposit', step, { ...CONTEXT, platform, ...extra });
  const describeToken = () => ({ token_symbol: token?.symbol, token_chain: token?.chainID });
  const editWith = (amount: string) => {
    flow.resetQuote();
    change({ amountInput: amount, focusedPanel: 'source', isKeyboardDismissed: false });
  };

  return {
    platform,
    sources,
    isLoading: isLoading && !hasFailed,
    hasFailed,
    readAgain: () => void refreshBalances(),
    token,
    form,
    flow,
    spendable,
    isShort,
    shownAmount: isInCents ? getMaxInput(maxInput, 2) || '0' : amountInput,
    /** Of the quote, or of what the amount would bring. */
    summary: summary ? summarizeDepositQuote(summary) : undefined,
    canSwitchPlatform: !recipientOverride,
    typeKey: (key: string) => editWith(typeDepositKey(amountInput, key, decimals)),
    deleteKey: () => editWith(deleteDepositKey(amountInput, isInCents)),
    enterMax() {
      haptics.sheet();
      editWith(maxInput);
    },
    editAmount: () => editWith(amountInput),
    dismissKeyboard: () => change({ isKeyboardDismissed: true }),
    selectToken(id: string) {
      const selectedToken = sources.find((source) => source.id === id);
      flow.resetQuote();
      change({ selectedToken, amountInput: '', isKeyboardDismissed: false });
      report('source_token_selected', {
        token_symbol: selectedToken?.symbol,
        token_chain: selectedToken?.chainID,
      });
      haptics.success();
    },
    switchPlatform() {
      haptics.select();
      const next = PLATFORMS[(PLATFORMS.indexOf(platform) + 1) % PLATFORMS.length] ?? 'polymarket';
      void trackFilterChange('predict', 'deposit_platform', next, {
        ...CONTEXT,
        previous_platform: platform,
      });
      flow.resetQuote();
      setPlatform(next);
    },
    review: () => flow.getQuote(token, amountInput),
    topUp() {
      report('top_up_clicked', { ...describeToken(), reason: 'source_shortfall' });
      leaveFor(onClose, () => presentSheet(SHEET_IDS.TOPUP_SHEET).catch(() => undefined));
    },
    buyCrypto() {
      report('buy_crypto_link_clicked');
      leaveFor(onClose, () => openDepositFlow({ destination: 'polymarket' }));
    },
  };
}

export type DepositFormState = ReturnType<typeof useDepositForm>;
