import { renderSettled } from '@/ui/controls/renderSettled';
import type { TextProps } from '@/ui/text/Text';
import { AnimatedAmountDisplay } from './AnimatedAmountDisplay';

/** The browser has no font size of the system: this text tells whether a phone would apply it. */
jest.mock('@/ui/text/Text', () => ({
  Text: ({ allowFontScaling = true, children }: TextProps) => (
    <span data-grows={allowFontScaling}>{children}</span>
  ),
}));

it.each([true, false])(
  'keeps its figures in step with their wheel at every font size (rolling: %s)',
  async (animated) => {
    const { container } = await renderSettled(
      <AnimatedAmountDisplay amount="$7.50" symbol="USDC" animated={animated} />,
    );
    const figures = container.querySelectorAll('[aria-hidden] [data-grows]');
    expect([...figures].map((figure) => figure.getAttribute('data-grows'))).toEqual(Array(6).fill('false'));
  },
);
