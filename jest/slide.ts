import { act, fireEvent } from '@testing-library/react';

type Measured = Element & { __reactLayoutHandler?: (event: object) => void };

/** Confirms a slider as a screen reader does. It needs a width first, and nothing is laid out in these tests. */
export function slide(slider: HTMLElement): void {
  const layout = { x: 0, y: 0, width: 350, height: 60 };
  act(() => {
    for (const node of slider.querySelectorAll<Measured>('*'))
      node.__reactLayoutHandler?.({ nativeEvent: { layout } });
  });
  fireEvent.click(slider);
}
