import { act, fireEvent, screen } from '@testing-library/react';
import type { LayoutChangeEvent } from 'react-native';
import { renderSettled } from '@/ui/controls/renderSettled';
import { MarketOutcomeRail } from './MarketOutcomeRail';
import { OutcomeLadderRow } from './OutcomeLadderRow';

// A window without a width would count as one with very large text.
beforeEach(() => {
  jest.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(390);
  jest.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(844);
  window.dispatchEvent(new Event('resize'));
});

/** Nothing is laid out here: this calls the handler that the browser's observer would. */
function layOut(text: string, height: number) {
  const node = screen.getByText(text) as HTMLElement & {
    __reactLayoutHandler(event: LayoutChangeEvent): void;
  };
  act(() => node.__reactLayoutHandler({ nativeEvent: { layout: { height } } } as LayoutChangeEvent));
}

test('a name that wraps turns the rail into a ledger, until it gets other outcomes', async () => {
  const onSignature = jest.fn();
  const rail = (home: string) => (
    <MarketOutcomeRail
      items={[
        { key: 'h', label: home, price: '60¢', share: 0.6, score: 2, testID: 'home' },
        { key: 'a', label: 'Away', price: '20¢', share: 0.2 },
      ]}
      fallbackToLedgerOnLabelWrap
      onLedgerSignatureChange={onSignature}
    />
  );
  const { rerender } = await renderSettled(rail('Wanderers'));
  layOut('Wanderers', 18);
  expect(screen.getByTestId('sports.gameCard.split')).toBeInTheDocument();

  layOut('Wanderers', 36);
  expect(screen.queryByTestId('sports.gameCard.split')).toBeNull();
  expect(Number.parseFloat(screen.getByTestId('home.share').style.width)).toBeCloseTo(75);
  expect(screen.getByText('2')).toBeInTheDocument();

  rerender(rail('Home'));
  expect(screen.getByTestId('sports.gameCard.split')).toBeInTheDocument();
  expect(onSignature.mock.calls.flat()).toEqual([null, 'h:Wanderers|a:Away', null]);
});

test.each([
  ['Solana', 3],
  // Beside its picture, a third of a phone would break the word.
  ['Hyperliquid', 0],
])('three outcomes, one named %s, show %i pictures', async (name, pictures) => {
  const items = [name, 'Base', 'Another one'].map((label) => ({
    key: label,
    label,
    price: '24¢',
    imageUrl: `https://cdn.example/${label}.png`,
  }));
  const { container } = await renderSettled(<MarketOutcomeRail items={items} />);
  expect(container.querySelectorAll('img')).toHaveLength(pictures);
});

test.each([
  [false, ['row', 'price']],
  [true, []],
])('a ladder row, disabled %p, takes the presses %j', async (disabled, presses) => {
  const pressed: string[] = [];
  await renderSettled(
    <OutcomeLadderRow
      label="A"
      percent="5%"
      share={0.05}
      price="5¢"
      disabled={disabled}
      onPress={() => pressed.push('row')}
      onPricePress={() => pressed.push('price')}
    />,
  );
  fireEvent.click(screen.getByText('A'));
  fireEvent.click(screen.getByText('5¢'));
  expect(pressed).toEqual(presses);
});
