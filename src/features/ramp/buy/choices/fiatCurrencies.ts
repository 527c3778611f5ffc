import { t } from '@/ui/language';
import type { RampFiatCurrency } from '../../catalog/rampTypes';
import { getCountryFlag } from '../../coinbase/phoneNumber';
import type { FiatDisplayCurrency } from '../../screens/pickerPayloads';

interface KnownCurrency {
  symbol: string;
  /** Where people pay in it first; the first one lends its flag. */
  countries: string;
  name(): string;
}

const US_DOLLAR: KnownCurrency = {
  symbol: '$',
  countries: 'US AS EC GU MP PA PR SV VI',
  name: () => t('currency.usd', 'US dollar'),
};

const CURRENCIES: Readonly<Record<string, KnownCurrency | undefined>> = {
  AED: { symbol: 'د.إ', countries: 'AE', name: () => t('currency.aed', 'UAE dirham') },
  ARS: { symbol: '$', countries: 'AR', name: () => t('currency.ars', 'Argentine peso') },
  AUD: { symbol: '$', countries: 'AU', name: () => t('currency.aud', 'Australian dollar') },
  BHD: { symbol: '.د.ب', countries: 'BH', name: () => t('currency.bhd', 'Bahraini dinar') },
  BRL: { symbol: 'R$', countries: 'BR', name: () => t('currency.brl', 'Brazilian real') },
  CAD: { symbol: '$', countries: 'CA', name: () => t('currency.cad', 'Canadian dollar') },
  CHF: { symbol: 'CHF', countries: 'CH LI', name: () => t('currency.chf', 'Swiss franc') },
  CLP: { symbol: '$', countries: 'CL', name: () => t('currency.clp', 'Chilean peso') },
  COP: { symbol: '$', countries: 'CO', name: () => t('currency.cop', 'Colombian peso') },
  CRC: { symbol: '₡', countries: 'CR', name: () => t('currency.crc', 'Costa Rican colón') },
  CZK: { symbol: 'Kč', countries: 'CZ', name: () => t('currency.czk', 'Czech koruna') },
  DKK: { symbol: 'kr', countries: 'DK FO GL', name: () => t('currency.dkk', 'Danish krone') },
  DOP: { symbol: '$', countries: 'DO', name: () => t('currency.dop', 'Dominican peso') },
  EGP: { symbol: '£', countries: 'EG', name: () => t('currency.egp', 'Egyptian pound') },
  EUR: {
    symbol: '€',
    countries: 'EU AD AT BE BG CY DE EE ES FI FR GR HR IE IT LT LU LV MC ME MT NL PT SI SK SM VA XK',
    name: () => t('currency.eur', 'Euro'),
  },
  GBP: { symbol: '£', countries: 'GB GG IM JE', name: () => t('currency.gbp', 'British pound') },
  GHS: { symbol: '₵', countries: 'GH', name: () => t('currency.ghs', 'Ghanaian cedi') },
  GTQ: { symbol: 'Q', countries: 'GT', name: () => t('currency.gtq', 'Guatemalan quetzal') },
  HKD: { symbol: '$', countries: 'HK', name: () => t('currency.hkd', 'Hong Kong dollar') },
  HUF: { symbol: 'Ft', countries: 'HU', name: () => t('currency.huf', 'Hungarian forint') },
  IDR: { symbol: 'Rp', countries: 'ID', name: () => t('currency.idr', 'Indonesian rupiah') },
  ILS: { symbol: '₪', countries: 'IL', name: () => t('currency.ils', 'Israeli shekel') },
  INR: { symbol: '₹', countries: 'IN', name: () => t('currency.inr', 'Indian rupee') },
  JOD: { symbol: 'د.ا', countries: 'JO', name: () => t('currency.jod', 'Jordanian dinar') },
  JPY: { symbol: '¥', countries: 'JP', name: () => t('currency.jpy', 'Japanese yen') },
  KES: { symbol: 'KSh', countries: 'KE', name: () => t('currency.kes', 'Kenyan shilling') },
  KRW: { symbol: '₩', countries: 'KR', name: () => t('currency.krw', 'South Korean won') },
  KWD: { symbol: 'د.ك', countries: 'KW', name: () => t('currency.kwd', 'Kuwaiti dinar') },
  LKR: { symbol: 'Rs', countries: 'LK', name: () => t('currency.lkr', 'Sri Lankan rupee') },
  MAD: { symbol: 'د.م.', countries: 'MA', name: () => t('currency.mad', 'Moroccan dirham') },
  MXN: { symbol: '$', countries: 'MX', name: () => t('currency.mxn', 'Mexican peso') },
  MYR: { symbol: 'RM', countries: 'MY', name: () => t('currency.myr', 'Malaysian ringgit') },
  NGN: { symbol: '₦', countries: 'NG', name: () => t('currency.ngn', 'Nigerian naira') },
  NOK: { symbol: 'kr', countries: 'NO', name: () => t('currency.nok', 'Norwegian krone') },
  NZD: { symbol: '$', countries: 'NZ', name: () => t('currency.nzd', 'New Zealand dollar') },
  OMR: { symbol: 'ر.ع.', countries: 'OM', name: () => t('currency.omr', 'Omani rial') },
  PEN: { symbol: 'S/', countries: 'PE', name: () => t('currency.pen', 'Peruvian sol') },
  PHP: { symbol: '₱', countries: 'PH', name: () => t('currency.php', 'Philippine peso') },
  PKR: { symbol: '₨', countries: 'PK', name: () => t('currency.pkr', 'Pakistani rupee') },
  PLN: { symbol: 'zł', countries: 'PL', name: () => t('currency.pln', 'Polish złoty') },
  PYG: { symbol: '₲', countries: 'PY', name: () => t('currency.pyg', 'Paraguayan guaraní') },
  QAR: { symbol: 'ر.ق', countries: 'QA', name: () => t('currency.qar', 'Qatari riyal') },
  RON: { symbol: 'lei', countries: 'RO', name: () => t('currency.ron', 'Romanian leu') },
  SAR: { symbol: 'ر.س', countries: 'SA', name: () => t('currency.sar', 'Saudi riyal') },
  SEK: { symbol: 'kr', countries: 'SE', name: () => t('currency.sek', 'Swedish krona') },
  SGD: { symbol: '$', countries: 'SG', name: () => t('currency.sgd', 'Singapore dollar') },
  THB: { symbol: '฿', countries: 'TH', name: () => t('currency.thb', 'Thai baht') },
  TRY: { symbol: '₺', countries: 'TR', name: () => t('currency.try', 'Turkish lira') },
  TWD: { symbol: '$', countries: 'TW', name: () => t('currency.twd', 'New Taiwan dollar') },
  USD: US_DOLLAR,
  UYU: { symbol: '$', countries: 'UY', name: () => t('currency.uyu', 'Uruguayan peso') },
  VND: { symbol: '₫', countries: 'VN', name: () => t('currency.vnd', 'Vietnamese đồng') },
  ZAR: { symbol: 'R', countries: 'ZA', name: () => t('currency.zar', 'South African rand') },
};

/** The currency that a country pays in, if the app knows it. */
export function getPrimaryFiatCurrencyCodeForCountry(countryCode: string | undefined): string | undefined {
  const country = countryCode?.trim().toUpperCase();
  if (country?.length !== 2) return undefined;
  return Object.keys(CURRENCIES).find((code) => CURRENCIES[code]?.countries.includes(country));
}

/** Most providers take these. They are offered until it is known what else there is. */
const COMMON = [{ symbol: 'EUR' }, { symbol: 'USD' }];

/** What providers take, as people choose it. A currency that the app cannot name is left out. */
export const mapFiatCatalogToDisplayCurrencies = (
  catalog: readonly Pick<RampFiatCurrency, 'symbol'>[],
): FiatDisplayCurrency[] =>
  (catalog.length > 0 ? catalog : COMMON).flatMap(({ symbol }) => {
    const code = symbol.trim().toUpperCase();
    const known = CURRENCIES[code];
    return known ? describe(code, known) : [];
  });

/** The country's own currency where providers take it, else dollars. */
export function pickFiatCurrency(
  supported: readonly FiatDisplayCurrency[],
  countryCode: string | undefined,
): FiatDisplayCurrency {
  const own = getPrimaryFiatCurrencyCodeForCountry(countryCode);
  return supported.find(({ code }) => code === own) ?? describe('USD', US_DOLLAR);
}

/** These come first: the country's own, then those that most providers take. */
export const recommendFiatCurrencies = (countryCode: string | undefined): string[] => {
  const own = getPrimaryFiatCurrencyCodeForCountry(countryCode);
  return [...new Set([...(own ? [own] : []), ...COMMON.map(({ symbol }) => symbol)])];
};

const describe = (code: string, { symbol, countries, name }: KnownCurrency): FiatDisplayCurrency => ({
  code,
  symbol,
  name: name(),
  flag: getCountryFlag(countries.slice(0, 2)),
});
