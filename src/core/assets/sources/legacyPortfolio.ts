import * as v from 'valibot';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import {
  BaseUnits,
  Figure,
  FigureOrZero,
  FilledText,
  Flag,
  KnownFigure,
  maybe,
  partialItems,
  validItems,
} from '@/core/schemas';
import { nameAsset } from '../identity/knownTokens';
import type { PortfolioToken } from '../portfolio/portfolioToken';
import { type PortfolioSnapshot, sumVisible } from './chainPortfolio';

const text = maybe(FilledText);
const flag = maybe(v.boolean());

const row = v.pipe(
  v.object({
    address: FilledText,
    chainID: FilledText,
    balance: BaseUnits,
    decimals: v.pipe(KnownFigure, v.integer(), v.minValue(0), v.maxValue(255)),
    name: text,
    symbol: text,
    logoURI: text,
    categories: v.fallback(validItems(v.string()), []),
    priceUsd: Figure,
    valueUsd: Figure,
    is_native: flag,
    verified: flag,
  }),
  v.transform(({ name, symbol, logoURI, priceUsd = 0, valueUsd, ...held }): PortfolioToken => {
    const uiAmount = Number(formatRawAmount(held.balance, held.decimals));
    const kind = isNativeGasToken(held) ? 'native' : 'token';
    const asset = { chain: held.chainID, kind, address: held.address } as const;
    return {
      ...held,
      ...nameAsset(asset, { name: name ?? symbol ?? held.address, symbol: symbol ?? 'UNKNOWN', logoURI }),
      uiAmount,
      holders: 0,
      priceUsd,
      valueUsd: valueUsd ?? uiAmount * priceUsd,
    };
  }),
);

const NO_PNL = { totalPnL: 0, percentageChange: 0 };

/** The older wallet endpoint's answer, and what is kept of it on the device. */
export const LegacyPortfolio = v.pipe(
  v.object({
    userPortfolio: partialItems(row),
    walletBalances: v.fallback(v.record(v.string(), FigureOrZero), {}),
    userBalance: Figure,
    userPNL: v.fallback(v.object({ totalPnL: KnownFigure, percentageChange: KnownFigure }), NO_PNL),
    /** Set by the app, on what it keeps. */
    isPartial: Flag,
  }),
  v.transform(({ userPortfolio: { items, isPartial }, ...others }): PortfolioSnapshot => {
    const rows = items.map((one) => [one.address.toLowerCase(), one.uiAmount] as const);
    return {
      ...others,
      userPortfolio: items,
      walletBalances: { ...Object.fromEntries(rows), ...others.walletBalances },
      userBalance: others.userBalance ?? sumVisible(items),
      isPartial: isPartial || others.isPartial,
    };
  }),
);
