import { HttpTransport } from '@nktkas/hyperliquid';
import { SymbolConverter } from '@nktkas/hyperliquid/utils';
import { startTestApp } from '@test/testApp';
import { getInfoClient } from '../clients';
import { hyperliquidHost } from '../network';
import {
  decodeHip4Encoding,
  getAvailableHip4OutcomeBalance,
  getHip4OutcomeAssetId,
  type Hip4OutcomeIdentity,
  parseHip4Identifier,
  parseHip4SpotBalanceCoin,
} from './codec';
import { getHip4PriceBucketInfo, parseHip4Description } from './descriptions';
import { formatHip4PriceBinaryTitle, getHip4OutcomeDisplay } from './display';
import { parseHip4ExpiryToISO } from './expiry';
import type { Hip4OutcomeMeta } from './outcomeMeta';
import { getHip4SdkOutcomeSlug, type Hip4SlugSource } from './slugs';

const BINARY = 'class:priceBinary|underlying:BTC|expiry:20250315-1400|targetPrice:100000|period:1d';
const BUCKET = 'class:priceBucket|underlying:ETH|expiry:20250315-1400|priceThresholds:3000, 3500,';

const side = (encoding: number) => decodeHip4Encoding(encoding) as Hip4OutcomeIdentity;

describe('the names of a side', () => {
  test.each([' #0121 ', '+121', 'HIP4-OUTCOME:121'])(
    '"%s" is outcome 12, NO, in its one spelling',
    (text) => {
      expect(parseHip4Identifier(text)).toEqual({
        outcomeId: 12,
        sideIndex: 1,
        side: 'NO',
        encoding: 121,
        coin: '#121',
        tokenName: '+121',
        assetId: 100000121,
        portfolioAddress: 'hip4-outcome:121',
      });
    },
  );

  test.each(['#12', '#12a', '# 120', '#-10', '#', '120', 'hip4:120', '#1e3', '#90071992547409931'])(
    '"%s" names none',
    (text) => expect(parseHip4Identifier(text)).toBeNull(),
  );

  test('only whole numbers from 0 on are encodings', () => {
    expect(side(0)).toMatchObject({ outcomeId: 0, side: 'YES' });
    expect([-10, 10.5, '120', null].map(decodeHip4Encoding)).toEqual([null, null, null, null]);
  });

  test.each([
    ['+120', { kind: 'active', outcome: side(120) }],
    ['O7', { kind: 'settled', outcomeId: 7, coin: 'o7' }],
    ['o007', { kind: 'settled', outcomeId: 7, coin: 'o7' }],
    ['o9007199254740992', null],
    ['#120', null],
    ['USDC', null],
  ])('the balance of %s', (coin, expected) => expect(parseHip4SpotBalanceCoin(coin)).toEqual(expected));

  test('shares that an order holds are not available, and none is lost to rounding', () => {
    const balances = [{ coin: '+120', total: '8.2', hold: '0.2' }];
    expect(getAvailableHip4OutcomeBalance(balances, 12, 'YES')).toBe(8);
    expect(getAvailableHip4OutcomeBalance(balances, 12, 'NO')).toBe(0);
  });
});

test('descriptions and expiries', () => {
  expect(parseHip4Description('source:https://x.test|index:1')).toEqual({
    source: 'https://x.test',
    index: '1',
  });
  expect(parseHip4Description('Just prose')).toBeNull();
  expect(getHip4PriceBucketInfo(BUCKET)).toMatchObject({ priceThresholds: ['3000', '3500'], period: null });
  expect(getHip4PriceBucketInfo('class:priceBucket|underlying:ETH|priceThresholds: , ,')).toBeNull();
  expect(['20250315-1400', '20250230-1400', '20251315-1400', '2025-03-15'].map(parseHip4ExpiryToISO)).toEqual(
    ['2025-03-15T14:00:00.000Z', null, null, null],
  );
});

describe('slugs', () => {
  const range = { questionDescription: BUCKET, questionNamedOutcomes: [7, 8, 9], sideName: 'No' };

  test.each<[Partial<Hip4SlugSource>, string | null]>([
    [{ outcomeDescription: BINARY }, 'btc-above-100000-yes-mar-15-1400'],
    [{ outcomeDescription: BINARY.replace('0315', '1315') }, null],
    [{ ...range, outcomeId: 7 }, 'eth-price-range-mar-15-1400-below-3000-no'],
    [{ ...range, outcomeId: 8 }, 'eth-price-range-mar-15-1400-3000-to-3500-no'],
    [{ ...range, outcomeId: 9 }, 'eth-price-range-mar-15-1400-above-3500-no'],
    [{ ...range, outcomeId: 6 }, null],
    [{ ...range, outcomeId: 8, questionDescription: `${BUCKET}4000` }, null],
    [{ outcomeName: 'Will it rain?' }, 'will-it-rain-yes'],
    [{ questionName: ' Cup - final ', outcomeName: '¿?' }, 'cup-final-yes'],
    [{ outcomeName: 'template:yesOrNo' }, null],
  ])('%j', (source, slug) => {
    expect(getHip4SdkOutcomeSlug({ outcomeId: 1, sideName: 'Yes', ...source })).toBe(slug);
  });

  test("the exchange's library files the same asset ids under them", async () => {
    await startTestApp({ user: 'signed-out' });
    const transport = new HttpTransport({ apiUrl: hyperliquidHost() });
    const converter = await SymbolConverter.create({ transport });
    const { outcomes } = await getInfoClient().outcomeMeta();
    for (const outcomeId of [101, 301]) {
      const outcome = outcomes.find((listed) => listed.outcome === outcomeId);
      const slug = getHip4SdkOutcomeSlug({
        outcomeId,
        outcomeName: outcome?.name,
        outcomeDescription: outcome?.description,
        sideName: outcome?.sideSpecs[1]?.name,
      });
      expect(converter.getAssetId(slug ?? '')).toBe(getHip4OutcomeAssetId(outcomeId, 'NO'));
    }
  });
});

describe('what the wallet calls shares', () => {
  const outcome = (id: number, name: string, description: string, sides = ['Yes', 'No']) => ({
    outcome: id,
    name,
    description,
    sideSpecs: sides.map((sideName) => ({ name: sideName })),
  });
  const meta: Hip4OutcomeMeta = {
    outcomes: [
      outcome(1, 'Recurring', BINARY),
      outcome(2, 'Final', 'Who wins.', ['Lions', 'Bears']),
      outcome(3, 'Other', ''),
      outcome(7, 'Brazil', ''),
      ...[0, 1, 2, 5].map((index) => outcome(20 + index, 'Range', `index:${index}`)),
    ],
    questions: [
      { question: 4, name: 'Who leads?', description: 'By votes.', namedOutcomes: [], fallbackOutcome: 3 },
      { question: 6, name: 'template:contest', description: 'sport:football', namedOutcomes: [7] },
      { question: 5, name: 'Q', description: BUCKET, namedOutcomes: [20, 21, 22, 25], fallbackOutcome: 19 },
    ],
  };

  test.each([
    [10, { name: 'BTC > $100,000? · Yes', symbol: 'YES', priceBinary: { period: '1d' } }],
    [21, { name: 'Final · Bears', symbol: 'Bears', eventId: 'outcome-2', description: 'Who wins.' }],
    [31, { name: 'Who leads? · Other No', eventId: 'question-4', description: 'By votes.' }],
    // Its template could not be read.
    [70, { name: 'Brazil · Yes', eventId: 'question-6', description: undefined }],
    [200, { outcomeTitle: 'Below 3000', description: BUCKET }],
    [210, { outcomeTitle: '3000 to 3500' }],
    [220, { outcomeTitle: 'Above 3500' }],
    [250, { outcomeTitle: 'Above 3500' }],
    [120, { name: 'Outcome 120 · Yes', eventId: 'outcome-12', priceBinary: null }],
  ])('encoding %i', (encoding, expected) => {
    expect(getHip4OutcomeDisplay(meta, side(encoding))).toMatchObject(expected);
  });

  test("a price range is dated in the device's time zone", () => {
    const zone = jest.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-630);
    expect(getHip4OutcomeDisplay(meta, side(200)).eventTitle).toBe('ETH price range on Mar 16 at 12:30 AM?');
    zone.mockRestore();
  });

  test.each([
    ['2500.504', '2,500.5'],
    ['0.00075', '0.00075'],
    ['soon', 'soon'],
  ])('a target of %s', (targetPrice, shown) => {
    expect(formatHip4PriceBinaryTitle({ underlying: 'BTC', targetPrice })).toBe(`BTC > $${shown}?`);
  });
});
