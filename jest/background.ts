import { act } from '@testing-library/react';

/** The app is in the background while this happens, and in front again after it. */
export async function inBackground(work: () => unknown): Promise<void> {
  const visibility = jest.spyOn(document, 'visibilityState', 'get');
  const turn = (state: DocumentVisibilityState) =>
    act(async () => {
      visibility.mockReturnValue(state);
      document.dispatchEvent(new Event('visibilitychange'));
    });
  await turn('hidden');
  await work();
  await turn('visible');
  visibility.mockRestore();
}
