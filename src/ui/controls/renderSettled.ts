import { act, type RenderResult, render } from '@testing-library/react';
import type { ReactElement } from 'react';

/** For tests: draws a piece and waits until the device has answered its first questions (reduced motion, fonts). */
export async function renderSettled(piece: ReactElement): Promise<RenderResult> {
  const view = render(piece);
  await act(() => new Promise((resolve) => setTimeout(resolve, 0)));
  return view;
}
