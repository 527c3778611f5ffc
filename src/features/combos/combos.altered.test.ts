import { refuseComboQuotes } from '@sandbox/world/venue/comboExecutions.ts';
import { alterAnswers } from '@test/alterAnswers';
import { findUnreviewed } from '@test/alterFields';
import { harmfulToOrders } from '@test/orderFields';
import { waitFor } from '@testing-library/react';
import type { OrderData } from '@/core/chains/venue/orderReviews';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { isOtherCombo, noteBoughtToken } from './execution/boughtTokens';
import { startComboReview } from './execution/combo.fixture';
import type { ComboAccount } from './execution/comboAccount';
import type { ComboExecution } from './execution/comboExecution';
import { reviewComboQuote } from './execution/quoteCheck';
import { startSale } from './sell/sale.fixture';

const REFUSAL = 'This request doesn’t match what you reviewed. Nothing was signed.';
const STRANGER = `0x${'3'.repeat(40)}`;

// biome-ignore lint/suspicious/noExplicitAny: an answer of the sandbox.
type Change = (execution: any) => void;

// biome-ignore lint/suspicious/noExplicitAny: typed data.
const orderOf = ({ typedData }: any) => typedData.message.contents ?? typedData.message;

const alterQuotes = (change: Change) =>
  alterAnswers(/combos\/(executions|rfqs)(\/[^/]+)?$/, (execution) => {
    if (execution.quote) change(execution);
    return execution;
  });

/** A deposit wallet signs the order inside an envelope. */
const order =
  (changes: Record<string, unknown>): Change =>
  ({ quote: { typedData } }) =>
    void Object.assign(typedData.message.contents ?? typedData.message, changes);

/** More of whatever it gives or gets, and less of it. */
const scaled =
  (field: 'makerAmount' | 'takerAmount', percent: bigint): Change =>
  (execution) => {
    const { message } = execution.quote.typedData;
    const amount = (BigInt((message.contents ?? message)[field]) * percent) / 100n;
    order({ [field]: String(amount) })(execution);
  };

const ALTERED: [string, Change][] = [
  ['that costs more', scaled('makerAmount', 101n)],
  ['that brings less', scaled('takerAmount', 99n)],
  [
    'that trades the other way',
    (execution) => {
      const { message } = execution.quote.typedData;
      order({ side: 1 - (message.contents ?? message).side })(execution);
    },
  ],
  ['of another wallet', order({ maker: STRANGER })],
  // The contract of combos trades them, too.
  ['for shares of a single market', order({ tokenId: String((1n << 248n) + 5n) })],
  [
    'for the contract of single markets',
    ({ quote }) =>
      void Object.assign(quote.typedData.domain, { verifyingContract: POLYMARKET_CONTRACTS.CTF_EXCHANGE }),
  ],
  ['for another chain', ({ quote }) => void Object.assign(quote.typedData.domain, { chainId: 1 })],
  ['whose price is not signed', ({ quote }) => void quote.typedData.types.Order.splice(4, 2)],
];

describe.each(['managed', 'linked'] as const)('with the %s account', (kind) => {
  test.each([
    ...ALTERED,
    ['of fewer picks', ({ legs }) => void legs.pop()],
    ['of another pick', ({ legs }) => void Object.assign(legs[0], { conditionId: `0x${'7'.repeat(64)}` })],
  ] satisfies typeof ALTERED)('no combo is bought at a quote %s', async (_, change) => {
    const combo = await startComboReview(kind);
    const wallet = alterQuotes(change);
    await combo.getQuote();
    await combo.press();
    expect(combo.review().lastError).toBe(REFUSAL);
    expect([wallet.signatures(), combo.sentTo(combo.paths.signature), combo.held()]).toEqual([0, [], []]);
    expect(combo.draft().picks).toHaveLength(2);
  });

  test('a combo is bought at a quote that leaves its picks out, and rounds what it pays', async () => {
    const combo = await startComboReview(kind);
    alterQuotes((execution) => {
      execution.payoutUsd = Number(execution.payoutUsd).toFixed(2);
      execution.legs = undefined;
    });
    await combo.getQuote();
    await combo.press();
    await waitFor(() => expect(combo.held()).toHaveLength(1));
  });
});

test.each([
  ['text with needless zeros', (payout: string) => `${payout}00`],
  ['text with more digits than there are units', (payout: string) => `${payout}1234`],
  ['a number', Number],
])('a combo is bought whose payout comes as %s', async (_, write) => {
  const combo = await startComboReview();
  alterQuotes((execution) => {
    execution.payoutUsd = write(Number(execution.payoutUsd).toFixed(6));
  });
  await combo.getQuote();
  await combo.press();
  await waitFor(() => expect(combo.held()).toHaveLength(1));
});

test.each(['managed', 'linked'] as const)(
  'a quote for the %s account is signed as it was shown',
  async (kind) => {
    const { app, linked, getQuote, draft } = await startComboReview(kind);
    const quotes: ComboExecution[] = [];
    alterQuotes((execution) => void quotes.push(execution));
    await getQuote();
    const { quote, legs } = quotes[0] ?? {};
    const makerAddress = linked?.accountAddress ?? app.person.venue;
    const { makerAmount: gives, takerAmount: gets } = orderOf(quote);
    const terms = { direction: 'BUY', gives, gets, picks: draft().picks } as const;
    const review = reviewComboQuote<OrderData>(legs, { makerAddress } as ComboAccount, terms);
    const unnoticed = await findUnreviewed(review, quote?.typedData as OrderData);
    expect(harmfulToOrders(unnoticed)).toEqual([
      // The contract is known, whatever its name.
      'other domain.name',
      'more domain.version',
      'less domain.version',
      // Nobody but its makers knows a combo's token. Another combo's could cost the stake, and no more.
    ]);
  },
);

test.each([...ALTERED, ['for another token', order({ tokenId: '71' })]] satisfies typeof ALTERED)(
  'no combo is sold at a quote %s',
  async (_, change) => {
    const sale = await startSale();
    const wallet = alterQuotes(change);
    await sale.getQuote();
    await sale.press();
    expect(sale.sale().problem).toBe(REFUSAL);
    expect([wallet.signatures(), sale.writes()[1], sale.sharesLeft()]).toEqual([0, 0, [20_000_000n]]);
  },
);

test('what was bought on this phone is not sold as another combo, nor one whose id nobody can read', async () => {
  const bought = await startComboReview();
  await bought.getQuote();
  await bought.press();
  await bought.look();
  await waitFor(() => expect(bought.held()).toHaveLength(1));
  // As the backend's list names them.
  const picks = bought.held()[0]?.legs.map(({ positionId }) => positionId) ?? [];
  const { venue = '' } = bought.app.person;
  const token = BigInt(bought.held()[0]?.positionId ?? 0);
  const isOther = (tokenId: bigint, ids: string[]) => isOtherCombo(venue, tokenId, ids);
  expect([
    isOther(token, picks.toReversed()),
    isOther(7n, ['another pick']),
    // The dear one in the place of a cheap one, and the other way round.
    isOther(token, ['another pick']),
    isOther(7n, picks),
  ]).toEqual([false, false, true, true]);
});

test.each([
  ['whose id cannot be read', { comboPositionId: 'combo-7' }, []],
  ['that was bought as another one', {}, ['another pick']],
])('no combo is sold %s', async (_, listed, bought) => {
  const sale = await startSale(listed);
  const { person } = sale.app;
  if (bought.length > 0) noteBoughtToken(person.venue ?? '', BigInt(sale.combo.positionId), bought);
  const wallet = alterQuotes(() => undefined);
  await sale.getQuote();
  await sale.press();
  expect(sale.sale().problem).toBe(REFUSAL);
  expect([wallet.signatures(), sale.sharesLeft()]).toEqual([0, [20_000_000n]]);
});

test('lost credentials are renewed by a login, and by nothing else', async () => {
  const combo = await startComboReview();
  refuseComboQuotes(combo.sandbox, 'PLATFORM_CREDS_MISSING');
  const wallet = alterAnswers(/predictions\/auth$/, ({ typedData }) => ({
    typedData: {
      domain: { ...typedData.domain, name: 'USD Coin', verifyingContract: STRANGER },
      types: { Permit: [{ name: 'spender', type: 'address' }] },
      primaryType: 'Permit',
      message: { spender: STRANGER },
    },
  }));
  combo.type('10');
  await combo.canPlace();
  await combo.press();
  expect(combo.review().lastError).toBe(REFUSAL);
  expect([wallet.signatures(), combo.sentTo(/auth\/verify$/)]).toEqual([0, []]);
});
