import { formatRawAmount, normalizeDecimalString } from '@/core/chains/decimalAmounts';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import { type AssetKey, type AssetKind, normalizeAddress, tryFormatAssetKey } from '../identity/assetKey';
import { getTokenIdentityKey, type TokenRecord } from '../identity/tokenIdentity';
import type { PortfolioSnapshot } from '../sources/chainPortfolio';
import {
  type AssetQuantity,
  type BalanceMap,
  HL_SPOT_PORTFOLIO_CHAIN_ID,
  NO_TOKENS,
  type PortfolioToken,
} from './portfolioToken';
import { type CashCandidate, isPredictionCashToken, PREDICTION_CASH_BALANCE_SOURCE } from './predictionCash';

/** Everything that the person holds, from all sources. */
export interface Holdings {
  snapshot: PortfolioSnapshot | undefined;
  /**
   * The most valuable first. Prediction cash comes last, so that a search by chain and address finds the person's own
   * pUSD before it.
   */
  portfolio: readonly PortfolioToken[];
  balances: BalanceMap;
  /** In dollars, prediction cash included, hidden holdings and spam not. */
  totalBalance: number;
}

/** Joins the backend's portfolio and the rows that the app reads for itself. What both tell of counts once. */
export function composeHoldings(
  snapshot: PortfolioSnapshot | undefined,
  ownReads: readonly PortfolioToken[],
): Holdings {
  const reported = snapshot?.userPortfolio ?? NO_TOKENS;
  const reportedKeys = new Set(reported.map(balanceKeyOf));
  const added = ownReads.filter((row) => !reportedKeys.has(balanceKeyOf(row)));

  const balances: Record<string, number> = {};
  for (const row of added) {
    balances[balanceKeyOf(row)] = row.uiAmount;
    if (!isPredictionCashToken(row)) balances[row.address.toLowerCase()] = row.uiAmount;
  }
  const rows = [...reported, ...added].sort(byCashThenValue);
  return {
    snapshot,
    portfolio: rows.length > 0 ? rows : NO_TOKENS,
    balances: { ...balances, ...snapshot?.walletBalances },
    totalBalance: added.reduce((sum, row) => sum + row.valueUsd, snapshot?.userBalance ?? 0),
  };
}

function balanceKeyOf(row: PortfolioToken): string {
  if (isPredictionCashToken(row)) return PREDICTION_CASH_BALANCE_SOURCE;
  const kind = isNativeGasToken(row) ? 'native' : 'token';
  return tryFormatAssetKey({ chain: row.chainID, kind, address: row.address }) ?? row.address;
}

const byCashThenValue = (a: PortfolioToken, b: PortfolioToken) =>
  Number(isPredictionCashToken(a)) - Number(isPredictionCashToken(b)) ||
  (b.valueUsd ?? 0) - (a.valueUsd ?? 0);

/** How much of a token is held, in whole units. An address alone that is held on several chains gives 0. */
export function findTokenBalance(
  { snapshot, balances }: Holdings,
  address: string,
  chain?: string | null,
  kind: AssetKind = 'token',
): number {
  if (snapshot?.source !== 'v2') return balances[address.toLowerCase()] ?? 0;
  if (chain) return balances[tryFormatAssetKey({ chain, kind, address }) ?? ''] ?? 0;
  const known = balances[address];
  if (known !== undefined) return known;
  const [only, ...others] = snapshot.userPortfolio.filter((row) =>
    isTokenAt(row.extensions?.assetKeyV2, address),
  );
  return only && others.length === 0 ? only.uiAmount : 0;
}

const isTokenAt = (asset: AssetKey | undefined, address: string | null | undefined): boolean =>
  asset?.kind === 'token' &&
  Boolean(address) &&
  normalizeAddress(asset.chain, asset.address ?? '') === normalizeAddress(asset.chain, address ?? '');

/** A row of the portfolio, or any record that names a token by its chain and address. */
export type QuantityToken = TokenRecord &
  Pick<CashCandidate, 'balanceSource'> & { extensions?: { quantityV2?: AssetQuantity } | null };

/** The exact amount of a token; null when it is not held or its amount cannot be read. */
export function findTokenQuantity(
  { snapshot, portfolio }: Holdings,
  token: QuantityToken,
): AssetQuantity | null {
  if (token.extensions?.quantityV2) return token.extensions.quantityV2;

  const isCash = isPredictionCashToken(token);
  const onChain = isCash
    ? undefined
    : snapshot?.portfolioV2?.snapshots.find(({ chain }) => chain === token.chainID);
  const held = onChain?.holdings.find(({ asset }) =>
    token.is_native ? asset.kind === 'native' : isTokenAt(asset, token.address),
  );
  if (held) return held.quantity;

  const key = getTokenIdentityKey(token);
  const row =
    portfolio.find((one) => getTokenIdentityKey(one) === key && isPredictionCashToken(one) === isCash) ??
    // A native coin goes by several marker addresses.
    portfolio.find((one) => token.is_native && one.is_native && one.chainID === token.chainID);
  return row ? quantityOfRow(row) : null;
}

function quantityOfRow({ chainID, balance, decimals }: PortfolioToken): AssetQuantity | null {
  if (typeof balance !== 'string' || !Number.isInteger(decimals) || decimals < 0) return null;
  const raw = chainID === HL_SPOT_PORTFOLIO_CHAIN_ID ? toBaseUnits(balance, decimals) : balance;
  if (raw === null || !/^(0|[1-9]\d*)$/.test(raw)) return null;
  return { raw, decimals, formatted: formatRawAmount(raw, decimals) };
}

/** Digits beyond the token's decimals are cut off: they could not be spent. */
function toBaseUnits(amount: string, decimals: number): string | null {
  const [whole, fraction = ''] = normalizeDecimalString(amount)?.split('.') ?? [];
  return whole === undefined
    ? null
    : String(BigInt(whole + fraction.padEnd(decimals, '0').slice(0, decimals)));
}
