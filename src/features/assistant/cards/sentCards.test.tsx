import { answerTo } from '@sandbox/services/assistant/answers/answer.ts';
import { givePosition } from '@sandbox/testing/givePosition.ts';
import { readyPerson } from '@sandbox/testing/readyPerson.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { type ConnectedSandbox, connectSandbox } from '@test/sandbox';
import { act, cleanup, render, screen } from '@testing-library/react';
import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import { SERVER_URL } from '@/core/sdk/environment';
import { contextForAssistantArtifact } from '../followUps/followUps';
import { AskNuvraArtifactCards } from './AskNuvraArtifactCards';

const origin = new URL(SERVER_URL).origin;
const ignore = () => undefined;

let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox();
});
afterEach(() => sandbox.disconnect());

/** One card of each kind that the assistant has. */
function askForEverything(): AssistantArtifact[] {
  const person = readyPerson(sandbox, 'ada@example.com');
  const won = givePosition(sandbox, person.id);
  const { tokenId } = givePosition(sandbox, person.id);
  settleMarket(sandbox, won.market, won.outcome);
  giveCombo(sandbox, person.id);
  placeOrder(sandbox, person.id, { tokenId, side: 'BUY', price: 0.01, shares: 10 }, true);
  const ask = (text: string, about: readonly AssistantArtifact[] = []) => {
    const context = about.flatMap((card) => contextForAssistantArtifact(card) ?? []);
    return answerTo(sandbox, { person, origin, text, context, checkpoint: null, mishaps: new Set() }).cards;
  };
  const cards = [
    ...ask('What is popular?'),
    ...ask('Compare these markets', ask('What is popular?')),
    ...ask('Which games are on?'),
    ...ask('Bitcoin up or down'),
    ...ask('How is my portfolio doing?'),
    ...ask('What can I claim?'),
    ...ask('Show my open orders'),
    ...ask('Build me a Combo for $5'),
  ];
  return [...new Map(cards.map((card) => [card.kind, card])).values()];
}

test('whatever the assistant sends has a card, with its picture, and can be acted on', async () => {
  const cards = askForEverything();
  expect(cards).toHaveLength(10);
  for (const card of cards) {
    await act(async () =>
      render(
        <AskNuvraArtifactCards
          artifacts={[card]}
          economicActionsEnabled
          onAction={ignore}
          onDeposit={ignore}
          onOpenArtifact={ignore}
          onRefreshDraft={ignore}
          onStartTrade={ignore}
        />,
      ),
    );
    const shown = screen.getByTestId(/^assistant\.card\.(?!open)/);
    expect(shown).not.toHaveTextContent(/Refresh (required|draft)|undefined|null|NaN/);
    const pictures = [...shown.querySelectorAll('img')].map(({ src }) => src);
    const isPictured = /"imageUrl":"http/.test(JSON.stringify({ ...card, markets: [] }));
    expect([card.kind, pictures.some((src) => src.startsWith(`${origin}/art/`))]).toEqual([
      card.kind,
      isPictured,
    ]);
    cleanup();
  }
});
