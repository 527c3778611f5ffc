import { eventArtifact, marketArtifact } from '@/core/predictions/assistant/assistantRecords.fixture';
import { SERVER_URL } from '@/core/sdk/environment';
import { comboDraft, tradeDraft } from './artifacts.fixture';
import { getDraftState } from './drafts/draftState';
import { getAssistantEventCoveragePresentation } from './markets/eventCoverage';
import { getOutcomeTrade, isArtifactMarketTradable } from './markets/outcomeTrade';
import {
  formatArtifactAssetPrice,
  formatArtifactCents,
  formatArtifactPercent,
  formatArtifactPnl,
  formatArtifactShares,
  formatArtifactSpread,
  formatArtifactUsd,
} from './pieces/artifactFormats';
import { getSafePictureUrl } from './pieces/cardPictures';
import { getAssistantArtifactFreshness } from './pieces/freshness';

const NOW = Date.parse('2026-03-01T12:00:00Z');
const ago = (ms: number) => new Date(NOW - ms).toISOString();
const MINUTE = 60_000;

test.each([
  [-5000, 'live', 'Live'],
  [MINUTE, 'live', 'Live'],
  [MINUTE + 1, 'snapshot', 'Snapshot · 1m ago'],
  [5 * MINUTE - 1, 'snapshot', 'Snapshot · 4m ago'],
  [5 * MINUTE, 'snapshot', 'Snapshot · 5m ago'],
  [5 * MINUTE + 1, 'refresh_required', 'Refresh required'],
])('data that is %d ms old is %s', (ageMs, state, label) => {
  expect(getAssistantArtifactFreshness(ago(ageMs), NOW)).toEqual({ state, label, ageMs: Math.max(ageMs, 0) });
});

test('data of an unknown age has to be refreshed', () => {
  expect(getAssistantArtifactFreshness('yesterday', NOW)).toMatchObject({
    state: 'refresh_required',
    ageMs: null,
  });
});

test.each([
  [
    formatArtifactUsd,
    { 0: '$0.00', 999.99: '$999.99', 1000: '$1.0k', 1500000: '$1.5m', '-2500': '$-2.5k' },
    'Unknown',
  ],
  [formatArtifactPnl, { 0: '+$0.00', 12.345: '+$12.35', '-3.456': '−$3.46' }, 'P&L unknown'],
  [formatArtifactCents, { 0: '0¢', 0.125: '13¢' }, '—'],
  [formatArtifactShares, { 12: '12.00' }, 'Unknown'],
  [
    formatArtifactPercent,
    { 0: '0%', 0.004: '<1%', 0.01: '1%', 0.5: '50%', 0.99: '99%', 0.995: '>99%', 1: '100%' },
    '—',
  ],
  [formatArtifactSpread, { 0.015: '1.5¢' }, 'Unknown'],
  [formatArtifactAssetPrice, { 67250.5: '$67,250.5' }, 'Unknown'],
])('%p writes figures, and never a missing one as zero', (format, texts, missing) => {
  const figures = Object.keys(texts).map(Number);
  expect(figures.map((figure) => format(figure))).toEqual(Object.values(texts));
  expect([null, undefined, Number.NaN].map((figure) => format(figure))).toEqual([missing, missing, missing]);
});

test('pictures come from public https addresses and from the app’s own backend', () => {
  const own = new URL(SERVER_URL).origin;
  const taken = ['https://cdn.example/a.png', `${own}/art/weather/rain.svg`];
  expect(taken.map(getSafePictureUrl)).toEqual(taken);
  const refused = [
    null,
    '',
    'no address',
    'http://cdn.example/a.png',
    'https://ada:secret@cdn.example/a.png',
    'https://192.168.0.1/a.png',
    'http://localhost:1/a.png',
    own.replace('//', '//ada@'),
    `https://cdn.example/${'a'.repeat(2048)}`,
  ];
  expect(refused.map(getSafePictureUrl)).toEqual(refused.map(() => null));
});

describe('an outcome can be bought', () => {
  const market = marketArtifact({ observedAt: ago(2 * MINUTE) });
  const [yes, no] = market.outcomes;
  if (!yes || !no) throw new Error('The sample has two outcomes');

  test('of a fresh, open market with two outcomes, where the answer allows it', () => {
    expect(isArtifactMarketTradable(market, true, NOW)).toBe(true);
    expect(isArtifactMarketTradable(market, false, NOW)).toBe(false);
    const closed = [
      { observedAt: ago(6 * MINUTE) },
      { status: 'closed' },
      { platform: 'kalshi' },
      { acceptingOrders: undefined },
      { outcomes: [yes] },
      { outcomes: [yes, { ...no, outcomeIndex: 2 }] },
      { outcomes: [yes, no, { ...no, outcomeIndex: 2 }] },
    ];
    expect(closed.map((change) => isArtifactMarketTradable({ ...market, ...change }, true, NOW))).toEqual(
      closed.map(() => false),
    );
  });

  test.each([
    ['the button', ['card:outcome:NO'], { YES: false, NO: true }],
    ['the whole card', ['card'], { YES: true, NO: true }],
    ['another card', ['card-2:outcome:NO'], { YES: false, NO: false }],
  ])('and is only asked about once an order has left %s', (_, pendingOrderSourceIds, pending) => {
    // Neither age nor a withdrawn permission hides an order that is out.
    const old = { ...market, observedAt: ago(60 * MINUTE) };
    for (const side of ['YES', 'NO'] as const) {
      const trading = { economicActionsEnabled: false, pendingOrderSourceIds };
      const trade = getOutcomeTrade(old, side, 'card', trading, NOW);
      expect(trade).toMatchObject({ sourceId: `card:outcome:${side}`, isPending: pending[side] });
      expect(trade.selection?.initialSide).toBe(pending[side] ? side : undefined);
    }
  });
});

describe('a draft', () => {
  const fresh = { observedAt: ago(MINUTE), expiresAt: ago(-4 * MINUTE) };
  const draft = tradeDraft(fresh);
  const idle = { active: false, economicActionsEnabled: true };
  const withPayload = (changes: object) => ({ ...draft, payload: { ...draft.payload, ...changes } });

  test.each([
    ['is ready', draft, idle, 'ready'],
    ['is open below', draft, { ...idle, active: true }, 'open'],
    ['may not start anything', draft, { ...idle, economicActionsEnabled: false }, 'blocked'],
    ['has lapsed this moment', { ...draft, expiresAt: ago(0) }, idle, 'refresh'],
    ['was read too long ago', { ...draft, observedAt: ago(6 * MINUTE) }, idle, 'refresh'],
    ['lacks the other token', withPayload({ oppositeOutcomeTokenId: undefined }), idle, 'refresh'],
    [
      'has an order out, whatever else holds',
      { ...draft, expiresAt: ago(MINUTE) },
      { active: true, economicActionsEnabled: false, pendingOrderSourceIds: [draft.id] },
      'pending',
    ],
    ['is a Combo that is ready', comboDraft(fresh), idle, 'ready'],
    ['is a Combo without picks', { ...comboDraft(fresh), payload: {} }, idle, 'refresh'],
    ['adds funds', { ...draft, action: 'review_prediction_funding', payload: {} }, idle, 'ready'],
  ])('that %s', (_, artifact, situation, state) => {
    expect(getDraftState(artifact, situation, NOW)).toBe(state);
  });
});

describe('an event says how much of it was covered', () => {
  const OMITTED = 'Some child markets are omitted from this snapshot and were not analyzed here.';
  const covered = (covered: number, snapshot: number) =>
    `${covered} of ${snapshot} snapshot markets were covered. Omitted child markets are not shown.`;

  test.each([
    [5, {}, '5 markets', null],
    [1, {}, '1 markets', null],
    [3, { openMarketCount: 10 }, '3 shown · partial snapshot', OMITTED],
    [5, { openMarketCount: 8, marketCoverage: 'complete' }, '8 markets', null],
    [5, { snapshotMarketCount: 12, coveredMarketCount: 9 }, '5 shown · partial snapshot', covered(9, 12)],
    [
      5,
      { snapshotMarketCount: 12, coveredMarketCount: 9, marketCoverage: 'complete' },
      '5 shown · partial snapshot',
      covered(9, 12),
    ],
    [3, { hasMoreMarkets: true, coverageNote: ' Only\n the  first. ' }, undefined, 'Only the first.'],
    [3, { partial: true, coverageNote: ' \n ' }, undefined, OMITTED],
    [3, { coverageNote: 'a'.repeat(400) }, '3 markets', `${'a'.repeat(319)}…`],
    [3, { snapshotMarketCount: 2.5, openMarketCount: -1 }, '3 markets', null],
  ])('%d markets, %j', (shown, fields, summary, note) => {
    const markets = Array.from({ length: shown }, (_, index) => marketArtifact({ id: String(index) }));
    const presentation = getAssistantEventCoveragePresentation(eventArtifact({ markets, ...fields }));
    expect(presentation.note).toBe(note);
    if (summary) expect(presentation.summary).toBe(summary);
    expect(presentation.partial).toBe(presentation.summary.includes('partial'));
  });
});
