import { useQueryClient } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useFreshReads } from '@/core/query/useFreshReads';
import { findRefused } from '@/core/refusals';
import { HyperliquidOutcomeUnknownError, TOLD_WITHIN_MS } from '../secure/unknownOutcome';
import {
  type MaybeUser,
  USER_PERPS_STATE_QUERY_KEY_PREFIX,
  USER_SPOT_STATE_QUERY_KEY_PREFIX,
} from '../userState/keys';
import { useAccountBalance, useUserAbstraction } from '../userState/queries';
import { refreshHyperliquidScopes } from '../userState/refreshScopes';
import { type AssetRouterOptions, createHyperliquidAssetRouter } from './assetRouter';
import { executeRelayQuote } from './bridge';
import { getHyperliquidCashStateFromQueryCache } from './cashReads';
import { deriveHyperliquidCashState } from './cashState';
import type { CashPlace } from './routes';
import { useSpotBalance } from './spotBalance';
import type { UsdcAmount } from './usdc';

interface Options<Quote> extends Pick<AssetRouterOptions<Quote>, 'fetchRelayQuote' | 't'> {
  /** False: nothing is read for the screen; the operations still work. */
  enabled?: boolean;
}

const CASH = [USER_PERPS_STATE_QUERY_KEY_PREFIX, USER_SPOT_STATE_QUERY_KEY_PREFIX] as const;

/** The user's cash on the exchange, and the router that moves it, both on the same cache entries. */
export function useHyperliquidAssetRouter<Quote = unknown>(
  user?: MaybeUser,
  { enabled = true, fetchRelayQuote, t }: Options<Quote> = {},
) {
  const queryClient = useQueryClient();
  const shownUser = enabled ? user : null;
  const perps = useAccountBalance(shownUser);
  const spot = useSpotBalance(shownUser);
  const abstraction = useUserAbstraction(shownUser);
  const readings = [perps, spot, abstraction];
  useFreshReads(CASH, enabled);

  // Screens hang effects on the state, so it is new only when a reading is.
  const cashState = useMemo(
    () =>
      abstraction.data && perps.data && spot.data
        ? deriveHyperliquidCashState({
            abstraction: abstraction.data,
            perpsState: perps.data,
            spotState: spot.data,
          })
        : undefined,
    [abstraction.data, perps.data, spot.data],
  );

  const refresh = (owner: MaybeUser) =>
    refreshHyperliquidScopes({ queryClient, user: owner, scopes: ['spot', 'perps', 'userAbstraction'] });
  const router = createHyperliquidAssetRouter({
    getCashState: (owner) => getHyperliquidCashStateFromQueryCache(queryClient, owner),
    fetchRelayQuote,
    executeRelayQuote: (quote, request) => executeRelayQuote(quote, request, t),
    refresh,
    t,
  });

  /** After a move whose answer may have been lost: throws unless so much is there. */
  async function needMoved(error: unknown, amount: UsdcAmount, place: CashPlace): Promise<void> {
    if (!(error instanceof HyperliquidOutcomeUnknownError)) throw error;
    const trace = await findRefused(async () => {
      await refresh(user);
      return (await router.isPayableFrom({ user, amount, place })) || undefined;
    }, TOLD_WITHIN_MS);
    if (trace.kind === 'there') return;
    throw error.isRefused && trace.kind === 'not there' ? error.cause : error;
  }

  return {
    cashState,
    isLoading: readings.some(({ isLoading }) => isLoading),
    /** Each has been tried. */
    isFetched: readings.every(({ isFetched }) => isFetched),
    isError: readings.some(({ isError }) => isError),
    /** Callers keep their own busy flags. */
    isRouting: false,
    ensureUnifiedIfSafe: () => router.ensureUnifiedIfSafe(user),
    ensureSpotQuoteBalance: forUser(user, router.ensureSpotQuoteBalance),
    depositHyperliquidPerpsCashFromSpot: forUser(user, router.depositHyperliquidPerpsCashFromSpot),
    prepareHyperliquidPredictionCashForWithdraw: forUser(
      user,
      router.prepareHyperliquidPredictionCashForWithdraw,
    ),
    withdrawHyperliquidPredictionCash: forUser(user, router.withdrawHyperliquidPredictionCash),
    /** Puts so much into spot. False: it was there before. */
    async moveToSpot(amount: UsdcAmount): Promise<boolean> {
      try {
        const { actions } = await router.prepareHyperliquidPredictionCashForWithdraw({ user, amount });
        return actions.some((action) => action !== 'none');
      } catch (error) {
        await needMoved(error, amount, 'spot');
        return true;
      }
    },
    /** Has so much ready where a quote of the bridge takes it from, or tells from where alone this account can pay. */
    async getReadyForBridge(amount: UsdcAmount, place: CashPlace): Promise<CashPlace> {
      const prepare = async () => (await router.prepareForBridge({ user, amount, place })).place;
      try {
        return await prepare();
      } catch (error) {
        await needMoved(error, amount, place);
        return prepare();
      }
    },
    invalidateHyperliquidCash: () => refresh(user),
  };
}

const forUser =
  <Request, Result>(user: MaybeUser, operation: (request: Request) => Result) =>
  (request: Request) =>
    operation({ user, ...request });
