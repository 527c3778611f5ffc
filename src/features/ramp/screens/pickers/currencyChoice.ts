import type { FiatDisplayCurrency } from '../pickerPayloads';

interface CurrencyGroups {
  recommended: readonly FiatDisplayCurrency[];
  others: readonly FiatDisplayCurrency[];
}

/** The currencies that match a search by code, name or symbol, in the order of their codes. */
export function groupCurrencies(
  currencies: readonly FiatDisplayCurrency[],
  recommendedCodes: readonly string[],
  search: string,
): CurrencyGroups {
  const wanted = search.trim().toLowerCase();
  const found = currencies
    .filter(({ code, name, symbol }) =>
      [code, name, symbol].some((text) => text.toLowerCase().includes(wanted)),
    )
    .sort((a, b) => (a.code < b.code ? -1 : 1));
  const codes = new Set(recommendedCodes.map((code) => code.trim().toUpperCase()).filter(Boolean));
  return {
    recommended: found.filter(({ code }) => codes.has(code)),
    others: found.filter(({ code }) => !codes.has(code)),
  };
}
