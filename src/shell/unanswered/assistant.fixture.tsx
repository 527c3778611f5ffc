import { steerMoney } from '@sandbox/world/money/steering.ts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { AssistantInlineCombo } from '@/features/assistant/trade/AssistantInlineCombo';
import { AssistantInlineTrade } from '@/features/assistant/trade/AssistantInlineTrade';
import { draftCombo } from '@/features/assistant/trade/comboDraft.fixture';
import { selectNo } from '@/features/assistant/trade/selection.fixture';
import { ComboDraftSessionBridge } from '@/features/combos/draft/ComboDraftSessionBridge';
import { comboWords } from './combos.fixture';
import { findMarket, findPayer, type Payer, spentBy, tradeWords } from './orders.fixture';
import { holdingNobody, press, usable } from './steps.fixture';

/** What the assistant has drafted, bought in the conversation. */
export const buyDraft = (payer: Payer): MoneyJourney => ({
  says: tradeWords,
  async open(app) {
    steerMoney(app.sandbox, { preparationMs: 600_000 });
    const { holder } = await findPayer(app, payer, true);
    const selection = {
      ...selectNo(app.sandbox, findMarket(app)),
      initialAmount: '10',
      initialUnit: 'value',
      initialMode: 'market',
      autoReview: true,
    } as const;
    await renderApp(<AssistantInlineTrade selection={selection} onClose={() => undefined} />);
    return {
      /** After an order that found no seller, as prices move. */
      async enter() {
        if (usable('assistant.trade.reviewAgain')) await press('assistant.trade.reviewAgain');
      },
      control: () => usable('assistant.trade.confirm'),
      paid: () => spentBy(app, holder),
      ...holdingNobody,
    };
  },
});

const ignore = () => undefined;

export const buyDraftedCombo: MoneyJourney = {
  says: { ...comboWords, done: /Combo placed|Combo confirmed|You are in/ },
  async open(app) {
    const { sandbox, person } = app;
    steerMoney(sandbox, { stageMs: 0 });
    await renderApp(
      <>
        <ComboDraftSessionBridge />
        <AssistantInlineCombo
          draft={draftCombo(sandbox)}
          onClose={ignore}
          onSetup={ignore}
          onViewPositions={ignore}
          onRecoverDraft={ignore}
          onAddPick={ignore}
        />
      </>,
    );
    return {
      async enter() {
        if (!usable('assistant.combo.submit', /Sign quote/)) await press('assistant.combo.submit');
      },
      control: () => usable('assistant.combo.submit', /Sign quote/),
      paid: () => spentBy(app, person.id),
      ...holdingNobody,
    };
  },
};
