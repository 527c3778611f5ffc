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

  /** Knows how a move went also when its answer was lost: then `place` tells, if it can pay so much now. */
  async function knowing<Result>(
    moving: Promise<Result>,
    amount: UsdcAmount,
    place: CashPlace,
    readFound: (place: CashPlace) => Result,
  ): Promise<Result> {
    try {
      return await moving;
    } catch (error) {
      if (!(error instanceof HyperliquidOutcomeUnknownError)) throw error;
      const trace = await findRefused(async () => {
        await refresh(user);
        return router.findPayable({ user, amount, place });
      }, TOLD_WITHIN_MS);
      if (trace.kind === 'there') return readFound(trace.found);
      throw error.isRefused && trace.kind === 'not there' ? error.cause : error;
    }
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
    moveToSpot: (amount: UsdcAmount): Promise<boolean> =>
      knowing(
        router
          .prepareHyperliquidPredictionCashForWithdraw({ user, amount })
          .then(({ actions }) => actions.some((action) => action !== 'none')),
        amount,
        'spot',
        () => true,
      ),
    /** Has so much ready where a quote of the bridge takes it from, or tells out of which place alone this account can pay. */
    getReadyForBridge: (amount: UsdcAmount, place: CashPlace): Promise<CashPlace> =>
      knowing(
        router.prepareForBridge({ user, amount, place }).then((ready) => ready.place),
        amount,
        place,
        (payable) => payable,
      ),
    invalidateHyperliquidCash: () => refresh(user),
  };
}

const forUser =
  <Request, Result>(user: MaybeUser, operation: (request: Request) => Result) =>
  (request: Request) =>
    operation({ user, ...request });
