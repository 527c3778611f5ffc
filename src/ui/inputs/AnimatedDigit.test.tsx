import { PixelRatio, Platform } from 'react-native';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { TextProps } from '@/ui/text/Text';
import { AnimatedAmountDisplay } from './AnimatedAmountDisplay';

/** The browser has no font size of the system: this text tells what a phone would make of it. */
jest.mock('@/ui/text/Text', () => ({
  Text: ({ allowFontScaling = true, style, children }: TextProps) => (
    <span data-grows={allowFontScaling} data-style={JSON.stringify(Object.assign({}, ...[style].flat(9)))}>
      {children}
    </span>
  ),
}));
/** The wheels stand where they belong at once. */
jest.mock('@/ui/motion/reducedMotion', () => ({ useReducedMotionPreference: () => true }));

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

/** How high a line is drawn, in pixels. */
const drawn = {
  // Android rounds up to whole pixels, and draws nothing beyond the text's own height.
  android: (lineHeight: number, ratio: number) => Math.ceil(Math.fround(lineHeight * ratio)),
  // Safari rounds down to whole points.
  web: (lineHeight: number, ratio: number) => Math.floor(lineHeight) * ratio,
};

it.each([
  ...[1, 2.625, 2.75, 2.8125, 3].map((ratio) => ['android', ratio] as const),
  ...[1, 1.1, 2].map((ratio) => ['web', ratio] as const),
])('stands all its digits on one line (%s, %s pixels a point)', async (system, ratio) => {
  const density = jest.spyOn(PixelRatio, 'get').mockReturnValue(ratio);
  const platform = jest.replaceProperty(Platform, 'OS', system);
  const { container } = await renderSettled(<AnimatedAmountDisplay amount="0123456789" size="trade" />);
  density.mockRestore();
  platform.restore();
  const wheels = [...container.querySelectorAll<HTMLElement>('[aria-hidden] [data-style]')];
  const tops = wheels.map((wheel, digit) => {
    const { height, lineHeight, marginTop } = JSON.parse(wheel.dataset.style ?? '');
    const turned = Number(/translateY\((.+)px\)/.exec(wheel.parentElement?.style.transform ?? '')?.[1]);
    const line = drawn[system](lineHeight, ratio);
    const lines = wheel.textContent?.split('\n').length ?? 0;
    expect(height * ratio).toBeCloseTo(lines * line, 5);
    // Two lines stand above the zero.
    return (digit + 2) * line + (marginTop + turned) * ratio;
  });
  for (const top of tops) expect(Math.abs(top)).toBeLessThan(0.1);
});
