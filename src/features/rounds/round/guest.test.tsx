import { lastCodeFor, readyPerson } from '@sandbox/testing/readyPerson.ts';
import { startRound } from '@sandbox/testing/startRound.ts';
import { positionsOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderApp } from '@test/renderApp';
import { slide } from '@test/slide';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { RoundScreen } from './RoundScreen';

const press = async (id: string) => fireEvent.click(await screen.findByTestId(id));

test('a guest who signs in on a round bets on it at once', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const person = readyPerson(sandbox, 'ada@example.com');
  const { slug } = startRound(sandbox);
  await renderApp(<RoundScreen />, { path: `/up-or-down/${slug}`, route: 'up-or-down/[slug]' });

  await press('upOrDown.up');
  fireEvent.change(await screen.findByTestId('signIn.email'), { target: { value: person.email } });
  await press('signIn.sendCode');
  const [code] = await screen.findAllByLabelText('Verification code');
  fireEvent.change(code as HTMLElement, { target: { value: lastCodeFor(sandbox, person.email) } });

  await waitFor(() => expect(screen.queryByTestId('authPrompt')).toBeNull());
  await waitFor(async () => {
    await press('upOrDown.up');
    expect(screen.getByTestId('upOrDown.amount')).toBeInTheDocument();
  });
  await press('upOrDown.preset.10');
  await waitFor(() => expect(screen.getByTestId('upOrDown.placeBet')).toHaveTextContent('Slide to bet $10'));
  slide(screen.getByTestId('upOrDown.placeBet'));
  await waitFor(() => expect(positionsOf(sandbox, person.id).some(({ shares }) => shares > 0)).toBe(true));
});
