import { act, fireEvent, screen } from '@testing-library/react';
import { renderSettled } from '@/ui/controls/renderSettled';
import { t } from '@/ui/language';
import { chatColors, getRepTierColors, getSupportTone, sideColors } from './chatColors';
import { StanceReactionBar, type StanceReactionBarProps, type StanceSnapshot } from './StanceReactionBar';

test('tints keep their colour', () => {
  expect(sideColors.YES).toEqual({
    fg: '#34D399',
    bg: 'rgba(52,211,153,0.1)',
    border: 'rgba(52,211,153,0.3)',
  });
  expect(getRepTierColors(chatColors, t).new).toMatchObject({ label: 'new', bg: chatColors.surface2 });
  expect(getSupportTone(chatColors)).toMatchObject({ bgIcon: 'rgba(250,250,250,0.14)', activeBg: '#FAFAFA' });
});

const stance = (name: 'helpful' | 'challenge') => screen.getByTestId(`social.reaction.${name}`);
/** What is heard of both; a star marks the viewer's stance. */
const shown = () =>
  [stance('helpful'), stance('challenge')].map(
    (button) =>
      `${button.ariaLabel?.replace(',', '')}${button.getAttribute('aria-pressed') === 'true' ? '*' : ''}`,
  );

/** A host whose change ends when the test says so. */
async function showBar(props: Partial<StanceReactionBarProps> = {}) {
  const pending: { resolve: (reply: StanceSnapshot) => void; reject: (error: Error) => void }[] = [];
  const onChange = jest.fn(
    () => new Promise<StanceSnapshot>((resolve, reject) => pending.push({ resolve, reject })),
  );
  const host = { canReact: true, viewerReaction: null, counts: { helpful: 3, challenge: 1 }, onChange };
  const bar = (changes: Partial<StanceReactionBarProps> = {}) => (
    <StanceReactionBar {...host} {...props} {...changes} />
  );
  const { rerender } = await renderSettled(bar());
  return {
    onChange,
    update: (changes: Partial<StanceReactionBarProps>) => rerender(bar(changes)),
    end: (reply: StanceSnapshot | Error) =>
      act(async () => {
        const change = pending.shift();
        if (reply instanceof Error) change?.reject(reply);
        else change?.resolve(reply);
      }),
  };
}

test('a press shows at once, moves the stance and ends on what the server says', async () => {
  const { onChange, end } = await showBar();
  fireEvent.click(stance('helpful'));
  expect(shown()).toEqual(['Helpful 4*', 'Challenge 1']);
  // One change at a time.
  fireEvent.click(stance('challenge'));
  await end({ counts: { helpful: 7.9, challenge: -1 }, viewerReaction: 'helpful' });
  expect(shown()).toEqual(['Helpful 7*', 'Challenge 0']);

  fireEvent.click(stance('challenge'));
  expect(shown()).toEqual(['Helpful 6', 'Challenge 1*']);
  await end({ counts: { helpful: 6, challenge: 1 }, viewerReaction: 'challenge' });
  fireEvent.click(stance('challenge'));
  expect(shown()).toEqual(['Helpful 6', 'Challenge 0']);
  await end({ counts: { helpful: 6, challenge: 0 }, viewerReaction: null });
  expect(onChange.mock.calls).toEqual([
    ['helpful', null],
    ['challenge', 'helpful'],
    [null, 'challenge'],
  ]);
});

test('a failed change leaves the bar as it was', async () => {
  const onError = jest.fn();
  const { end } = await showBar({ viewerReaction: 'helpful', counts: { helpful: 0, challenge: 2 }, onError });
  fireEvent.click(stance('helpful'));
  expect(shown()).toEqual(['Helpful 0', 'Challenge 2']);
  await end(new Error('offline'));
  expect(shown()).toEqual(['Helpful 0*', 'Challenge 2']);
  expect(onError).toHaveBeenCalledTimes(1);
});

test('the bar follows its host, but not while a change is on its way', async () => {
  const { update, end } = await showBar();
  update({ counts: { helpful: 5, challenge: 1 } });
  expect(shown()).toEqual(['Helpful 5', 'Challenge 1']);
  fireEvent.click(stance('challenge'));
  update({ counts: { helpful: 9, challenge: 9 } });
  expect(shown()).toEqual(['Helpful 5', 'Challenge 2*']);
  await end({ counts: { helpful: 5, challenge: 2 }, viewerReaction: 'challenge' });
  expect(shown()).toEqual(['Helpful 5', 'Challenge 2*']);
});

test('a guest is asked to sign in, and among icons only counts above 0 stand', async () => {
  const onRequireAuth = jest.fn();
  const { onChange } = await showBar({
    canReact: false,
    onRequireAuth,
    inline: true,
    counts: { helpful: 0, challenge: 2 },
  });
  fireEvent.click(stance('helpful'));
  expect([onRequireAuth.mock.calls.length, onChange.mock.calls.length]).toEqual([1, 0]);
  // The icons themselves are letters of a font.
  expect(stance('helpful')).not.toHaveTextContent('0');
  expect(stance('challenge')).toHaveTextContent('2');
  expect(screen.queryByTestId('social.reaction.info')).toBeNull();
});
