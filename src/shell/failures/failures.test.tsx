import { expectConsole } from '@test/console';
import { act, fireEvent, render, screen } from '@testing-library/react';
import { ExpoRoot, Slot } from 'expo-router';
import { inMemoryContext } from 'expo-router/build/testing-library/context-stubs';
import type { ComponentType } from 'react';
import * as rootLayout from '@/app/_layout';
import { captureHandledError } from '@/core/analytics';
import { lateScreen } from '../lateScreen';

jest.mock('@/core/analytics/errors/handledErrors');
jest.mock('../RootLayout', () => ({}));

const fault = new Error('broken');
let broken: string | undefined;
function failIf(part: string): string {
  if (broken === part) throw fault;
  return `[${part}]`;
}

const layout = (name: string) => () => (
  <>
    {failIf(name)}
    <Slot />
  </>
);

/** The boundaries of the real root layout, around a screen in a nested layout. */
function open(Screen: ComponentType) {
  const routes = inMemoryContext({
    _layout: { ...rootLayout, default: layout('root') },
    '(tabs)/_layout': layout('tabs'),
    '(tabs)/index': () => <Screen />,
  });
  return act(async () => render(<ExpoRoot context={routes} location="/" />));
}

it.each([
  ['fetch', 'screen', '[root][tabs]This can’t be shown'],
  ['screen', 'screen', '[root][tabs]This can’t be shown'],
  ['tabs', 'app', 'This can’t be shown'],
  ['root', 'app', 'This can’t be shown'],
])(
  'a failing %s takes only the %s down, is reported, and can be tried again',
  async (part, location, left) => {
    expectConsole(/broken/);
    broken = part;
    const importFile = async () => {
      failIf('fetch');
      return { Screen: () => failIf('screen') };
    };
    const { container } = await open(lateScreen(importFile, 'Screen'));
    expect(screen.getByTestId(`${location}.failure`)).toBeInTheDocument();
    // Without the icon, which is a character too.
    expect(container.textContent.replace(/\p{Co}/gu, '').slice(0, left.length)).toBe(left);
    expect(captureHandledError).toHaveBeenLastCalledWith(fault, { location, deduplicate: true });

    broken = undefined;
    await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Try again' })));
    expect(container.textContent).toBe('[root][tabs][screen]');
  },
);
