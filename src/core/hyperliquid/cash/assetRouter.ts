import type { ExchangeClient } from '@nktkas/hyperliquid';
import type { WorkOwner } from '@/core/session/owner';
import { type Translate, translate } from '@/core/translate';
import { getAgentExchangeClient } from '../agentSlot';
import { noteSigner, noteSignerFor } from '../secure/signerGuard';
import { awaitVerdict } from '../secure/unknownOutcome';
import type { MaybeUser } from '../userState/keys';
import {
  findPlaceOfQuote,
  type RelayQuoteRequest,
  relayQuoteRequest,
  type WithdrawDestination,
} from './bridge';
import { type CashReaders, getHyperliquidCashState } from './cashReads';
import { defaultExecuteUsdClassTransfer, type UsdClassTransfer } from './classTransfer';
import {
  type CashPlace,
  depositPerpsCashFromSpot,
  ensureSpotQuoteBalance,
  ensureUnifiedIfSafe,
  isPayableFrom,
  needCash,
  prepareForBridge,
  prepareForWithdraw,
  type Route,
  type RouteAction,
} from './routes';
import { atLeastZero, SPOT_USDC, smallerOf, type UsdcAmount, usdcUnits } from './usdc';

export interface AssetRouterOptions<Quote> extends CashReaders {
  getAgentExchangeClient?(user: string): Pick<ExchangeClient, 'agentSetAbstraction'> | null;
  executeUsdClassTransfer?(transfer: UsdClassTransfer): Promise<unknown>;
  /** A withdrawal needs both of these. */
  fetchRelayQuote?(request: RelayQuoteRequest): Promise<Quote>;
  executeRelayQuote?(quote: Quote, request: RelayQuoteRequest): Promise<unknown>;
  /** Awaited at the end of every operation that has tried to change the account, however it ended. */
  refresh?(user: string): Promise<unknown>;
  t?: Translate;
}

interface CashRequest {
  user?: MaybeUser;
  amount: UsdcAmount;
}

interface OwnedRoute extends Route {
  user: string;
  work: WorkOwner;
  /** Runs a step that may change the account. */
  change<Result>(step: () => Promise<Result>): Promise<Result>;
}

/** Puts USDC where an operation needs it. Keeps no state, and does not queue one operation behind another. */
export function createHyperliquidAssetRouter<Quote = unknown>(options: AssetRouterOptions<Quote> = {}) {
  const { t = translate, fetchRelayQuote, executeRelayQuote } = options;

  async function run<Result>(
    user: MaybeUser,
    operation: (route: OwnedRoute) => Promise<Result>,
    noteWork: (user: string) => WorkOwner = noteSigner,
  ): Promise<Result> {
    if (!user) throw new Error(t('hyperliquid.cash.noWallet', 'Missing Hyperliquid wallet address'));
    const work = noteWork(user);
    let mayHaveChanged = false;
    const change: OwnedRoute['change'] = (step) => {
      work.assertCurrent();
      mayHaveChanged = true;
      return work.settle(step());
    };
    try {
      return await operation({
        t,
        user,
        work,
        change,
        readCash: () => work.settle(getHyperliquidCashState(user, options)),
        async switchToUnified() {
          const agent = (options.getAgentExchangeClient ?? getAgentExchangeClient)(user);
          if (agent) await change(() => awaitVerdict(agent.agentSetAbstraction({ abstraction: 'u' })));
          return Boolean(agent);
        },
        transfer: (transfer) =>
          change(
            () =>
              options.executeUsdClassTransfer?.(transfer) ??
              defaultExecuteUsdClassTransfer({ user, ...transfer }),
          ),
      });
    } finally {
      // Also after an error: with the old balances, another try would move the money again.
      if (mayHaveChanged && options.refresh && work.isCurrent()) await work.settle(options.refresh(user));
    }
  }

  async function withdraw(route: OwnedRoute, amount: UsdcAmount, destination: WithdrawDestination) {
    if (!fetchRelayQuote || !executeRelayQuote) {
      throw new Error('Hyperliquid withdraw routing is not configured');
    }
    const cashState = await needCash(route, amount);
    const units = smallerOf(atLeastZero(usdcUnits(amount)), usdcUnits(cashState.predictionCash));
    const ask = async (currency?: string) => {
      const request = relayQuoteRequest(route.user, units, destination, currency);
      return { request, quote: await route.work.settle(fetchRelayQuote(request)) };
    };
    const first = await ask();
    const wanted = findPlaceOfQuote(first.quote) ?? 'spot';
    const { actions, place } = await prepareForBridge(route, amount, wanted);
    const { request, quote } = place === wanted ? first : await ask(SPOT_USDC);
    await route.change(() => executeRelayQuote(quote, request));
    return { quote, actions: [...actions, 'bridge'] satisfies RouteAction[] };
  }

  return {
    ensureUnifiedIfSafe: (user: MaybeUser) => run(user, ensureUnifiedIfSafe),
    ensureSpotQuoteBalance: (request: CashRequest & { quoteAsset?: string | null }) =>
      run(request.user, (route) => ensureSpotQuoteBalance(route, request)),
    isPayableFrom: ({ user, amount, place }: CashRequest & { place: CashPlace }) =>
      run(user, (route) => isPayableFrom(route, amount, place)),
    prepareForBridge: ({ user, amount, place }: CashRequest & { place: CashPlace }) =>
      run(user, (route) => prepareForBridge(route, amount, place)),
    depositHyperliquidPerpsCashFromSpot: (request: CashRequest & { sourceAsset?: string | null }) =>
      run(request.user, (route) => depositPerpsCashFromSpot(route, request)),
    prepareHyperliquidPredictionCashForWithdraw: ({ user, amount }: CashRequest) =>
      run(user, (route) => prepareForWithdraw(route, amount)),
    withdrawHyperliquidPredictionCash: (request: CashRequest & { destination: WithdrawDestination }) =>
      // The bridge's steps are signed by whichever wallet is active, so it has to be this user's.
      run(request.user, (route) => withdraw(route, request.amount, request.destination), noteSignerFor),
  };
}
