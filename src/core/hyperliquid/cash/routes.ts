/** The ways of putting USDC where an operation needs it. They decide; the `Route` reads, signs and sends. */
import type { Translate } from '@/core/translate';
import { HYPERLIQUID_FUNDING_ASSET, type HyperliquidCashState, normalizeQuoteAsset } from './cashState';
import type { UsdClassTransfer } from './classTransfer';
import { covers, readUsdc, transferAmount, type UsdcAmount, usdcUnits } from './usdc';

export type RouteAction = 'none' | 'enable_unified' | 'transfer_to_spot' | 'transfer_to_perps' | 'bridge';

/** Where an account has its dollars. */
export type CashPlace = 'spot' | 'perps';

interface RouteResult {
  /** Something had to be done. */
  prepared: boolean;
  actions: RouteAction[];
  /** The balances are those from before the route. */
  cashState: HyperliquidCashState;
}

/** One user's account for the length of one operation. */
export interface Route {
  t: Translate;
  readCash(): Promise<HyperliquidCashState>;
  /** False when no agent is unlocked to do it. */
  switchToUnified(): Promise<boolean>;
  transfer(transfer: UsdClassTransfer): Promise<unknown>;
}

const done = (action: RouteAction, cashState: HyperliquidCashState): RouteResult => ({
  prepared: action !== 'none',
  actions: [action],
  cashState,
});

const tooLittle = (t: Translate) =>
  new Error(t('hyperliquid.cash.insufficient', 'Insufficient Hyperliquid balance'));

export async function ensureUnifiedIfSafe(
  route: Route,
): Promise<{ changed: boolean; cashState: HyperliquidCashState }> {
  const cashState = await route.readCash();
  const changed = cashState.canAttemptUnifiedMigration && (await route.switchToUnified());
  if (!changed) return { changed, cashState };
  return {
    changed,
    cashState: {
      ...cashState,
      abstraction: 'unifiedAccount',
      abstractionMode: 'unified',
      isUnified: true,
      canAttemptUnifiedMigration: false,
    },
  };
}

/** Sees to it that a buy of `amount` can be paid from spot. */
export async function ensureSpotQuoteBalance(
  route: Route,
  { quoteAsset, amount }: { quoteAsset?: string | null; amount: UsdcAmount },
): Promise<RouteResult> {
  const { t } = route;
  const cash = await route.readCash();
  const wanted = usdcUnits(amount);
  if (wanted <= 0n) return done('none', cash);
  const asset = normalizeQuoteAsset(quoteAsset);
  if (asset !== HYPERLIQUID_FUNDING_ASSET) {
    throw new Error(t('hyperliquid.cash.unsupportedQuote', 'Unsupported quote asset: {{asset}}', { asset }));
  }

  const spot = usdcUnits(cash.spotUsdc);
  if (covers(spot, wanted)) return done('none', cash);
  if (cash.hasOpenPerpsPositions) {
    throw new Error(
      t(
        'hyperliquid.cash.collateralStays',
        'Insufficient Hyperliquid spot balance. Perps collateral is not moved while positions are open.',
      ),
    );
  }
  // Before any switch: pooling two balances does not make them larger.
  const perps = usdcUnits(cash.perpsWithdrawableUsdc);
  if (!covers(spot + perps, wanted)) throw tooLittle(t);
  if (cash.isUnified) return done('none', cash);

  const { changed, cashState } = await ensureUnifiedIfSafe(route);
  if (changed) return done('enable_unified', cashState);
  await route.transfer({ amount: transferAmount(wanted - spot, perps), toPerp: false });
  return done('transfer_to_spot', cash);
}

/** Makes spot USDC usable as margin. The account is unified first, even if the rest then fails. */
export async function depositPerpsCashFromSpot(
  route: Route,
  { sourceAsset, amount }: { sourceAsset?: string | null; amount: UsdcAmount },
): Promise<RouteResult> {
  const { t } = route;
  const cash = await route.readCash();
  const wanted = usdcUnits(amount);
  if (wanted <= 0n) return done('none', cash);

  const { changed, cashState } = await ensureUnifiedIfSafe(route);
  const asset = normalizeQuoteAsset(sourceAsset);
  if (asset !== HYPERLIQUID_FUNDING_ASSET) {
    throw new Error(
      t('hyperliquid.cash.unsupportedSource', 'Unsupported Hyperliquid balance source: {{asset}}', { asset }),
    );
  }
  const spot = usdcUnits(cash.spotUsdc);
  if (!covers(spot, wanted)) {
    throw new Error(t('hyperliquid.cash.insufficientFunding', 'Insufficient Funding balance'));
  }
  if (cashState.isUnified) return done(changed ? 'enable_unified' : 'none', cashState);
  await route.transfer({ amount: transferAmount(wanted, spot), toPerp: true });
  return done('transfer_to_perps', cashState);
}

/** Throws when there is less. */
export async function needCash(route: Route, amount: UsdcAmount): Promise<HyperliquidCashState> {
  const cashState = await route.readCash();
  const wanted = readUsdc(amount);
  if (wanted === null || !covers(usdcUnits(cashState.predictionCash), wanted)) throw tooLittle(route.t);
  return cashState;
}

/** Gathers so much prediction cash in spot. */
export async function prepareForWithdraw(
  route: Route,
  amount: UsdcAmount,
): Promise<Pick<RouteResult, 'actions' | 'cashState'>> {
  const cashState = await needCash(route, amount);
  const { actions } = await ensureSpotQuoteBalance(route, { amount });
  return { actions, cashState };
}

/**
 * Gathers so much prediction cash where the bridge will take it from. `place` is where it really can: unified accounts pay through
 * spot alone, and out of perps nothing is taken that a position leans on.
 */
export async function prepareForBridge(
  route: Route,
  amount: UsdcAmount,
  place: CashPlace,
): Promise<Pick<RouteResult, 'actions'> & { place: CashPlace }> {
  if (place === 'spot') return { ...(await prepareForWithdraw(route, amount)), place };
  const { isUnified, hasOpenPerpsPositions, perpsWithdrawableUsdc, spotUsdc } = await needCash(route, amount);
  if (isUnified || hasOpenPerpsPositions) return { actions: ['none'], place: 'spot' };
  const [wanted, perps] = [usdcUnits(amount), usdcUnits(perpsWithdrawableUsdc)];
  if (covers(perps, wanted)) return { actions: ['none'], place };
  await route.transfer({ amount: transferAmount(wanted - perps, usdcUnits(spotUsdc)), toPerp: true });
  return { actions: ['transfer_to_perps'], place };
}

/** Whether so much could leave that place without a move. All that a unified account has can. */
export async function isPayableFrom(route: Route, amount: UsdcAmount, place: CashPlace): Promise<boolean> {
  const { isUnified, perpsWithdrawableUsdc, spotUsdc } = await route.readCash();
  const held = place === 'spot' ? spotUsdc : perpsWithdrawableUsdc;
  return isUnified || covers(usdcUnits(held), usdcUnits(amount));
}
