import { steerMoney } from '@sandbox/world/money/steering.ts';
import { balanceOfCombo, combosOf, giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { act, fireEvent, waitFor } from '@testing-library/react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useComboBuilderStore } from '@/features/combos/draft/comboDraftStore';
import { useComboDraftLifecycle } from '@/features/combos/draft/useComboDraftLifecycle';
import { comboPicks } from '@/features/combos/execution/combo.fixture';
import { ComboReviewContent } from '@/features/combos/review/ComboReviewContent';
import { ComboSellSheet } from '@/features/combos/sell/ComboSellSheet';
import { findPayer, type Payer, spentBy } from './orders.fixture';
import { holdingNobody, leavingBy, MINUTE, press, usable } from './steps.fixture';

export const comboWords = {
  done: /You are in|Combo confirmed|Combo sold for/,
  notSent: /failed|Nobody took|run out|expired/i,
  unknown: /pending|Checking|being|Confirming|Selling|Signing|Waiting|could not|couldn’t/i,
};

function Combo({ onClose }: { onClose: () => void }) {
  const { user, isAuthenticated } = useAuth();
  const polymarketWallet = user?.polymarketProxyAddress;
  useComboDraftLifecycle({ accountId: user?.id, polymarketWallet, isAuthenticated });
  return <ComboReviewContent onClose={onClose} onContinueBrowsing={onClose} />;
}

export const buyCombo = (payer: Payer = 'managed'): MoneyJourney => ({
  says: comboWords,
  async open(app) {
    const { sandbox } = app;
    steerMoney(sandbox, { stageMs: 0 });
    const { holder } = await findPayer(app, payer, true);
    const close = jest.fn();
    await renderApp(<Combo onClose={close} />);
    return {
      async enter() {
        // Of what was agreed to, the next quote is signed at once.
        if (usable('combo.submit', /Sign quote/)) return;
        await waitFor(() => expect(useComboBuilderStore.getState().scope).not.toBeNull());
        act(() => void useComboBuilderStore.getState().actions.addPicks(comboPicks(sandbox, 3)));
        await press('combo.preset.10');
        await press('combo.submit');
      },
      control: () => usable('combo.submit', /Sign quote/),
      paid: () => spentBy(app, holder),
      ...leavingBy(close),
    };
  },
});

export const sellCombo: MoneyJourney = {
  says: comboWords,
  prepare: ({ sandbox, person }) => giveCombo(sandbox, person.id, { picks: 3, shares: 20 }),
  async open({ sandbox, person }) {
    steerMoney(sandbox, { stageMs: 0 });
    const [combo] = combosOf(sandbox, person.id);
    if (!combo) throw new Error('There is no combo to sell');
    const { positionId, legs } = combo;
    await renderApp(
      <ComboSellSheet
        comboPositionId={positionId}
        legPositionIds={legs.map((leg) => leg.positionId)}
        shares={20}
        sharesBalance="20"
        comboSide="YES"
        question="Three picks"
        estimatedValue={5}
        entryCost={4}
        onClose={() => undefined}
      />,
    );
    const held = () => Number(balanceOfCombo(combo).shares);
    // The app closes the sheet of a combo that is sold.
    const button = (label?: RegExp) => (held() > 0 ? usable('combo.sell.confirm', label) : null);
    return {
      async enter() {
        await waitFor(() => expect(button()).not.toBeNull(), MINUTE);
        if (button(/\$/)) return;
        fireEvent.click(button() as HTMLElement);
      },
      control: () => button(/\$/),
      paid: () => -held(),
      ...holdingNobody,
    };
  },
};
