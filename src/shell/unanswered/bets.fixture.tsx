import { startRound } from '@sandbox/testing/startRound.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import type { MoneyJourney } from '@test/unanswered';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { RoundScreen } from '@/features/rounds/round/RoundScreen';
import { holdingNobody, press, usable } from './steps.fixture';

export const betOnRound: MoneyJourney = {
  says: { done: /Your bet on Up is placed/, notSent: /No bet was placed/, unknown: /Reconciling|Checking/ },
  async open({ sandbox, person }) {
    const { slug } = startRound(sandbox);
    await renderApp(<RoundScreen />, { path: `/up-or-down/${slug}`, route: 'up-or-down/[slug]' });
    return {
      async enter() {
        await waitFor(
          () => {
            fireEvent.click(usable('upOrDown.up') as HTMLElement);
            expect(screen.getByTestId('upOrDown.amount')).toBeInTheDocument();
          },
          { timeout: 60_000 },
        );
        await press('upOrDown.preset.10');
      },
      control: () => usable('upOrDown.placeBet', /Slide/),
      paid: () => -venueCashOf(sandbox, person.id).total,
      ...holdingNobody,
    };
  },
};
