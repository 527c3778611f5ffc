import { UnistylesRuntime } from 'react-native-unistyles';

/** What a styled component does in the browser when it comes and goes. */
interface ShadowRegistry {
  addStyles(styles: object[]): { hash: string };
  add(element: HTMLElement, className: string): void;
  remove(element: HTMLElement, className: string): void;
}
interface Services {
  shadowRegistry: ShadowRegistry;
  registry: { css: { getStyles(): string } };
}
const { shadowRegistry, registry } = (UnistylesRuntime as unknown as { services: Services }).services;

function wear(width: number): () => Promise<void> {
  const element = document.body.appendChild(document.createElement('div'));
  element.className = shadowRegistry.addStyles([{ width }]).hash;
  shadowRegistry.add(element, element.className);
  return async () => {
    element.remove();
    shadowRegistry.remove(element, element.className);
    await new Promise((resolve) => setTimeout(resolve));
  };
}

const insertions = (width: number) => {
  const { sheet } = document.getElementById('unistyles-web') as HTMLStyleElement;
  return [...(sheet?.cssRules ?? [])].filter(({ cssText }) => cssText.includes(`width: ${width}px`)).length;
};
const isKept = (width: number) => registry.css.getStyles().includes(`width:${width}px`);

it('keeps the styles of what may come back, and not those of everything that ever was', async () => {
  await wear(7001)();
  wear(7001);
  expect(insertions(7001)).toBe(1);

  for (let width = 8000; width < 8600; width += 1) await wear(width)();
  expect([7001, 8000, 8599].map(isKept)).toEqual([true, false, true]);
  wear(8000);
  expect(isKept(8000)).toBe(true);
});
