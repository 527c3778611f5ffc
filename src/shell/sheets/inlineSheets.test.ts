import { act, renderHook, waitFor } from '@testing-library/react';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { useHasInlineSheet } from './inlineSheets';

const { setInlineSheetVisible } = useLaunchFlowEnvironmentStore.getState();

it('takes the keyboard into each sheet that comes up, also over another', async () => {
  const { result } = renderHook(useHasInlineSheet);
  const open = async (name: string) => {
    for (const covered of document.querySelectorAll('[role="dialog"]')) covered.setAttribute('inert', '');
    document.body.insertAdjacentHTML('beforeend', `<div id="${name}" role="dialog" tabindex="-1"></div>`);
    act(() => setInlineSheetVisible(name, true));
    await waitFor(() => expect(document.getElementById(name)).toHaveFocus());
  };
  await open('country');
  await open('region');
  act(() => setInlineSheetVisible('region', false));
  expect(result.current).toBe(true);
  act(() => setInlineSheetVisible('country', false));
  await waitFor(() => expect(result.current).toBe(false));
});
