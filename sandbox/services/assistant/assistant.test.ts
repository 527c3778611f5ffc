/*
 * Runs the assistant from end to end: the app's own client talks over a real socket to a sandbox
 * that is new for each test. The helper converse signs a person in, collects the events that
 * arrive and offers ask, which sends one question and gathers its answer. Questions in one
 * conversation must follow one another, because each new turn empties the shared list of events.
 * Tests steer pauses and mishaps through assistantSteering and use the app's own follow-up
 * functions to check that cards are usable there.
 */
import { type ConnectedSandbox, connectLiveSandbox } from '../../../jest/sandbox.ts';
import type {
  AssistantServerEvent,
  AssistantTurn,
} from '../../../src/core/predictions/assistant/assistantProtocol';
import type { AssistantArtifact } from '../../../src/core/predictions/assistant/assistantRecords';
import { PredictionAssistantClient } from '../../../src/core/predictions/assistant/PredictionAssistantClient';
import { getReadyAskNuvraComboDraft } from '../../../src/features/assistant/followUps/comboDrafts';
import {
  contextForAssistantArtifact,
  describeAssistantTradeDraftIntent,
  extractChoiceList,
} from '../../../src/features/assistant/followUps/followUps';
import { selectionFromDraft } from '../../../src/features/assistant/trade/tradeComposer';
import { givePosition } from '../../testing/givePosition.ts';
import { readyPerson } from '../../testing/readyPerson.ts';
import { findMarket, quoteOf, settleMarket } from '../../world/markets/world.ts';
import { giveCombo } from '../../world/venue/heldCombos.ts';
import { placeOrder } from '../../world/venue/venueAccount.ts';
import { assistantSteering } from './steering.ts';

const BACKEND = 'http://localhost:8787';

let sandbox: ConnectedSandbox;
let clients: PredictionAssistantClient[];

beforeEach(async () => {
  sandbox = await connectLiveSandbox();
  clients = [];
  // No pauses between the pieces of an answer, so that tests wait only where one asks for a pause.
  assistantSteering(sandbox).pauseMs = 0;
});
afterEach(async () => {
  // Clients go first; otherwise they could try to reconnect to a sandbox that is being taken down.
  for (const client of clients) client.disconnect();
  await sandbox.disconnect();
});

/** A conversation through the app's own client, which drops whatever breaks the protocol. */
async function converse(email = 'ada@example.com', conversationId = `talk of ${email}`) {
  const person = readyPerson(sandbox, email);
  const client = new PredictionAssistantClient({
    baseUrl: BACKEND,
    token: sandbox.signIn(email).token,
    reconnectDelayMs: 10,
  });
  // Noted before it connects, so that a client whose connection is refused is cleaned up as well.
  clients.push(client);
  const events: AssistantServerEvent[] = [];
  client.onEvent((event) => events.push(event));
  await client.connect(conversationId);

  let turns = 0;
  const begin = (text: string, turn: Partial<AssistantTurn> = {}) => {
    // Emptied in place: the listener and the tests that took events out of the result hold this
    // same array, and a new one would leave them with the old.
    events.length = 0;
    // Gives each turn of the conversation its own id.
    turns += 1;
    client.sendTurn({ clientTurnId: `turn ${turns}`, text, ...turn });
  };
  // Looks every 10 ms and has no limit of its own. If the event never comes, the test runner's
  // timeout ends the wait.
  const heard = async (type: string) => {
    while (!events.some((event) => event.type === type))
      await new Promise((resolve) => setTimeout(resolve, 10));
  };
  return {
    person,
    client,
    events,
    begin,
    heard,
    text: () => events.map((event) => (event.type === 'response.delta' ? event.delta : '')).join(''),
    async ask(text: string, about: readonly AssistantArtifact[] = [], turn: Partial<AssistantTurn> = {}) {
      // Cards become context as the app would make it; a card that has none is left out.
      const context = about.flatMap((card) => contextForAssistantArtifact(card) ?? []);
      // The turn is spread last, so a context given there replaces the one made from cards.
      begin(text, { context, ...turn });
      // A cancelled turn does not count as over, so a test that cancels uses begin and heard
      // instead of ask.
      const isOver = () => events.some(({ type }) => /^turn\.(completed|failed)$/.test(type));
      while (!isOver()) await new Promise((resolve) => setTimeout(resolve, 10));
      return {
        text: events.map((event) => (event.type === 'response.delta' ? event.delta : '')).join(''),
        cards: events.flatMap((event) => (event.type === 'artifact.upserted' ? [event.artifact] : [])),
        sources: events.flatMap((event) => (event.type === 'citation.added' ? [event.citation] : [])),
        end: events.at(-1),
        checkpoint: events.flatMap((event) =>
          event.type === 'context.checkpoint' ? [event.checkpoint] : [],
        )[0],
      };
    },
  };
}

/**
 * Narrows the type as it filters, which lets the tests read payload and expiresAt.
 */
const drafts = (cards: readonly AssistantArtifact[]) =>
  cards.flatMap((card) => (card.kind === 'action_draft' ? [card] : []));

test('an answer tells the figures of the market, names their source and leads to an order', async () => {
  const { ask, events } = await converse();
  const odds = await ask('What are the odds of a government shutdown?');
  const [market] = odds.cards;
  if (market?.kind !== 'market') throw new Error('There is no market card');
  // An unknown market leads to NaN below, which is close to nothing, so the test fails instead of
  // passing by accident.
  const known = findMarket(sandbox, market.unifiedMarketId);
  expect(market.outcomes[0]?.price).toBeCloseTo(known ? quoteOf(sandbox, known).price : Number.NaN, 1);
  expect(odds.text).toContain(`${Number(((market.outcomes[0]?.price ?? 0) * 100).toFixed(1))}¢`);
  expect(odds.sources).toContainEqual(
    expect.objectContaining({ kind: 'nuvra_live_data', artifactId: market.id }),
  );
  expect(odds.end).toMatchObject({ type: 'turn.completed', privateContextUsed: false });
  // The list still holds the whole last turn here, so this counts the different types of event
  // that one plain answer sends.
  expect(new Set(events.map(({ type }) => type)).size).toBe(8);

  const mayor = await ask('How likely is Maren Oduya as mayor?');
  expect(mayor.cards).toEqual([expect.objectContaining({ title: expect.stringContaining('Maren Oduya') })]);

  // Said without a context, it means what was talked about.
  const wish = 'Buy 10 No shares at 33.55¢';
  // The checkpoint of the first answer takes the place of a context. The price of 33.55¢ is cut to
  // the tick below, hence 0.33.
  const [order] = drafts((await ask(wish, [], { checkpoint: odds.checkpoint })).cards);
  expect(order && selectionFromDraft(order)).toMatchObject({
    noTokenId: known?.tokenIds[1],
    initialSide: 'NO',
    initialAmount: '10',
    initialUnit: 'shares',
    initialLimitPrice: 0.33,
    autoReview: true,
  });

  // What the app sends to have a draft made anew brings the same one.
  const again = `Refresh this exact market and complete a NO BUY${describeAssistantTradeDraftIntent(order?.payload ?? {})}. Ask only for genuinely missing inputs: none.`;
  // The order goes along as context, since the sentence itself does not name the market. Its last
  // sentence is for the app's sake and must not be read as part of the wish.
  expect(drafts((await ask(again, order ? [order] : [])).cards)[0]?.payload).toMatchObject({
    outcomeTokenId: known?.tokenIds[1],
    amount: '10',
    sizeUnit: 'SHARES',
    limitPrice: 0.33,
    readiness: 'ready',
  });
  // A bare 5 could be dollars or shares, so the amount is known but the unit is not.
  const [open] = drafts((await ask('Buy No for 5', [market])).cards);
  expect(open?.payload).toMatchObject({
    readiness: 'needs_input',
    missingFields: ['sizeUnit', 'orderStrategy'],
  });
});

test('every kind of card arrives, and what is offered is understood when it is sent back', async () => {
  const { ask, person } = await converse();
  // The first position is settled so that there is something to claim; the second lends its token
  // to the open order.
  const won = givePosition(sandbox, person.id);
  const { tokenId } = givePosition(sandbox, person.id);
  settleMarket(sandbox, won.market, won.outcome);
  giveCombo(sandbox, person.id);
  // A bid of one cent is low enough to be left waiting, which the question about open orders
  // relies on.
  placeOrder(sandbox, person.id, { tokenId, side: 'BUY', price: 0.01, shares: 10 }, true);

  const popular = await ask('What is popular?');
  // The first choice is sent back word for word, as pressing its button would do.
  const [choice = ''] = extractChoiceList(popular.text);
  const chosen = await ask(choice, popular.cards);
  expect(chosen.text).toContain(choice);

  const combos = await ask('Build me a Combo for $5');
  // Equal lists mean that no draft was turned down or changed by the app's check for readiness.
  expect(drafts(combos.cards).map(getReadyAskNuvraComboDraft)).toEqual(drafts(combos.cards));

  const portfolio = await ask('How is my portfolio doing?');
  expect(portfolio.end).toMatchObject({ privateContextUsed: true });
  // Each question is awaited before the next is asked, as they share one conversation and one list
  // of events.
  const others = [
    await ask('Compare these markets', chosen.cards),
    await ask('Which games are on?'),
    await ask('Bitcoin up or down'),
    await ask('What can I claim?'),
    await ask('Show my open orders'),
  ];
  const kinds = [popular, chosen, combos, portfolio, ...others].flatMap(({ cards }) =>
    cards.map(({ kind }) => kind),
  );
  // An exact list: a kind that is missing fails the test, and so does a new one that is not added
  // here.
  expect([...new Set(kinds)].sort()).toEqual([
    'action_draft',
    'combo_position',
    'comparison',
    'event',
    'market',
    'order',
    'portfolio',
    'position',
    'sports_game',
    'up_down_round',
  ]);
  expect((await ask('Qwerty?')).text).toContain('I can help with');
});

test('a cut, repeated and broken events leave a whole answer with nothing doubled', async () => {
  const { ask, events } = await converse();
  const question = 'How is the government shutdown decided?';
  // It goes on while the socket is cut.
  assistantSteering(sandbox).pauseMs = 4;
  // Taken without a mishap, as the measure for the disturbed answers.
  const usual = await ask(question);
  for (const mishap of ['cut', 'repeated-events', 'malformed-events'] as const) {
    assistantSteering(sandbox).mishaps = [mishap];
    const disturbed = await ask(question);
    // The mishap stands in the comparison only so that a failure tells which one it was.
    expect([mishap, disturbed.text]).toEqual([mishap, usual.text]);
    expect(disturbed.cards).toHaveLength(1);
    // Equal to its own sorted set, the list has no number twice and none out of order.
    expect(events.map(({ sequence }) => sequence)).toEqual(
      [...new Set(events.map(({ sequence }) => sequence))].sort((one, other) => one - other),
    );
  }

  // Both mishaps wait together and both must show in the single answer that follows.
  assistantSteering(sandbox).mishaps = ['expired-draft', 'images-and-links'];
  const { text, cards, sources } = await ask('Add funds');
  // Measured by the sandbox's clock. A draft without an expiry gives NaN and fails.
  expect(Date.parse(drafts(cards)[0]?.expiresAt ?? '')).toBeLessThan(sandbox.now());
  // The s flag lets the picture and the link stand on different lines.
  expect(text).toMatch(/!\[.*https:\/\/gifts\.example/s);
  expect(sources).toContainEqual(expect.objectContaining({ kind: 'external_web' }));
  assistantSteering(sandbox).mishaps = ['failed-turn'];
  expect((await ask('What is popular?')).end).toMatchObject({ type: 'turn.failed', code: 'ANSWER_FAILED' });
});

test('a cancelled answer stops, and the next question is answered', async () => {
  const { begin, heard, client, ask, text } = await converse();
  // Slow enough that the answer is still being told when it is cancelled.
  assistantSteering(sandbox).pauseMs = 40;
  begin('What is popular?');
  await heard('response.delta');
  client.cancelTurn();
  await heard('turn.cancelled');
  const said = text();
  // Time for five more pauses of 40 ms; a turn that went on would have added words by then.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(text()).toBe(said);

  assistantSteering(sandbox).pauseMs = 0;
  // Shows that a cancelled turn does not block the conversation.
  expect((await ask('What is popular?')).end?.type).toBe('turn.completed');
});

test('conversations, holdings and tickets belong to one person, and a ticket opens one socket', async () => {
  const ada = await converse();
  const position = givePosition(sandbox, ada.person.id);
  const held = await ada.ask('What do I hold?');
  expect(held.text).toContain(position.market.question);
  // Written by hand in the form that positionId makes, so that the same reference can be sent by
  // two people.
  const context = [
    {
      kind: 'position',
      platform: 'polymarket',
      positionId: `polymarket:${position.market.conditionId}:${position.outcome}`,
      label: 'A position',
      private: true,
    } as const,
  ];
  // The question names nothing, so the position can only come from the context.
  expect((await ada.ask('How is it doing?', [], { context })).cards[0]).toMatchObject({
    kind: 'position',
    shares: 10,
  });

  // A conversation id belongs to whoever used it first; for another person the session itself is
  // refused.
  await expect(converse('bob@example.com', 'talk of ada@example.com')).rejects.toMatchObject({ status: 403 });
  const bob = await converse('bob@example.com');
  const refused = await bob.ask('How is it doing?', [], { context });
  // A holding of somebody else fails the whole turn, and no word of an answer comes before that.
  expect(refused).toMatchObject({ end: { type: 'turn.failed', code: 'CONTEXT_NOT_FOUND' }, text: '' });

  const { websocketUrl, ticket } = await bob.client.createSession();
  // Settles on whatever happens first, a message or the closing code; what comes later changes
  // nothing.
  const closing = (protocols: string[]) =>
    new Promise((resolve) => {
      const socket = new WebSocket(websocketUrl, protocols);
      socket.onmessage = () => resolve('heard something');
      socket.onclose = ({ code }) => resolve(code);
    });
  const protocols = ['nuvra-assistant-v1', `nuvra-ticket.${ticket}`];
  expect(await closing(protocols)).toBe('heard something');
  // The ticket was used up by the socket before, so the same protocols are now refused.
  expect(await closing(protocols)).toBe(4001);
  expect(await closing(['nuvra-assistant-v1'])).toBe(4001);

  assistantSteering(sandbox).isOff = true;
  // The switch is checked when a session is asked for, so that is where the refusal shows.
  await expect(bob.client.createSession()).rejects.toMatchObject({ code: 'FEATURE_DISABLED' });
});
