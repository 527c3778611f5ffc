/** Which sentences answer an open trade, and what they say. Any other sentence is a question for the assistant. */

interface TradeAnswer {
  amount?: string;
  unit?: 'value' | 'shares';
  mode?: 'market' | 'limit';
  /** Dollars a share. */
  limitPrice?: number;
  /** Named with the shares: "10 no shares". */
  side?: 'YES' | 'NO';
}

const NUMBER = String.raw`\d+(?:\.\d+)?`;
const VALUE = String.raw`(?:\$ ?${NUMBER}|usdc? ?\$? ?${NUMBER}|${NUMBER} ?\$(?: ?in usdc?)?|${NUMBER} (?:in )?(?:usdc?|dollars?))`;
const SHARES = `${NUMBER} (?:(?:yes|no) )?shares?`;
const AMOUNT = `(?:${VALUE}|${SHARES})`;
const MARKET = '(?:market(?: order)?|buy now)';
const LIMIT = '(?:limit(?: order)?|set (?:a|my|the) price)';
/** In cents, or as a part of a dollar. */
const PRICE = String.raw`(?:at|limit(?: price)?) ?\$?(?:(${NUMBER}) ?(?:cents?|¢)|(0?\.\d+))`;

const SENTENCES = [
  `(?:(?:enter|use|spend|put|invest) )?${AMOUNT}`,
  `(?:(?:buy|enter|use|spend|put|invest|order) )?${AMOUNT} (?:(?:as )?(?:a )?(?:${MARKET}|${LIMIT}(?: ${PRICE})?)|${PRICE})`,
  `buy ${AMOUNT} now`,
  MARKET,
  LIMIT,
  '(?:use|using|with|choose|select) (?:a )?(?:market|limit)(?: order)?',
  PRICE,
].map((form) => new RegExp(`^(?:please )?(?:${form})(?: please)?$`));

/** How the languages of the app call shares. */
const SHARE_WORDS = 'acci[oó]n(?:es)?|parts?|saham|azion[ei]|주|cotas?|hisse|份|股';
const COUNTED = new RegExp(`(\\d(?: (?:yes|no))?) ?(?:${SHARE_WORDS})(?!\\p{L})`, 'gu');

/** Amounts as the forms know them: "10,50 US$" is "10.50 $". A comma before three digits may part thousands, and stays. */
export const readFigures = (sentence: string): string =>
  sentence.replace(/(^|[^\d.,])(\d+),(\d{1,2})(?![\d.,])/g, '$1$2.$3').replace(/\bus\$/gi, '$');

const LIMIT_PRICE = new RegExp(String.raw`\b${PRICE}`);

export const isPositiveDecimal = (text: string): boolean =>
  /^(?:\d+|\d*\.\d+)$/.test(text) && Number.isFinite(Number(text)) && Number(text) > 0;

export function readTradeAnswer(text: string): TradeAnswer | null {
  const sentence = readFigures(text.trim().toLowerCase().replace(/\s+/g, ' '))
    .replace(COUNTED, '$1 shares')
    .replace(/[.!]+$/, '')
    .replace(/^please /, '')
    .replace(/ please$/, '')
    .trim();
  if (!SENTENCES.some((form) => form.test(sentence))) return null;

  const [phrase = '', cents, dollars] = LIMIT_PRICE.exec(sentence) ?? [];
  const price = cents ? Number(cents) / 100 : Number(dollars);
  const limitPrice = price > 0 && price < 1 ? price : undefined;
  // Without the price, the only number left is the amount.
  const size = sentence.replace(phrase, ' ');
  const number = /\d+(?:\.\d+)?/.exec(size)?.[0] ?? '';
  const amount = isPositiveDecimal(number) ? number : undefined;
  const isLimit = limitPrice !== undefined || /\b(?:limit|price)\b/.test(sentence);
  const mode = isLimit ? 'limit' : /\b(?:market|now)\b/.test(sentence) ? 'market' : undefined;
  if (amount === undefined && mode === undefined) return null;
  const side = /\b(yes|no) shares?\b/.exec(size)?.[1];
  return {
    amount,
    unit: amount === undefined ? undefined : /\bshare/.test(size) ? 'shares' : 'value',
    mode,
    limitPrice,
    side: side === undefined ? undefined : side === 'yes' ? 'YES' : 'NO',
  };
}
