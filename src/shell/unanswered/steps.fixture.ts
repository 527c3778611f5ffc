import { fireEvent, screen, waitFor } from '@testing-library/react';
import { type ReactNode, useState } from 'react';

/** How long the app gets for a step. */
export const MINUTE = { timeout: 60_000 };

/** A control that can be used now. */
export function usable(testID: string, label = /./): HTMLElement | null {
  const control = screen.queryAllByTestId(testID).at(-1);
  const isUsable =
    control?.getAttribute('aria-disabled') !== 'true' && label.test(control?.textContent ?? '');
  return control && isUsable ? control : null;
}

export async function press(testID: string): Promise<void> {
  await waitFor(() => expect(usable(testID)).not.toBeNull(), MINUTE);
  fireEvent.click(usable(testID) as HTMLElement);
}

/** For what stays on its screen: typed a second time, it would be added to the first. */
export function once(work: () => unknown): () => Promise<void> {
  let isDone = false;
  return async () => {
    if (isDone) return;
    isDone = true;
    await work();
  };
}

/** Takes a form away as soon as it closes itself, as its route does. News wait for that. */
export function UntilClosed({
  close,
  children,
}: {
  close: () => void;
  children: (closeSurface: () => void) => ReactNode;
}): ReactNode {
  const [isOpen, setOpen] = useState(true);
  return (
    isOpen &&
    children(() => {
      close();
      setOpen(false);
    })
  );
}

/** How a screen is left that calls `close`. */
export const leavingBy = (close: jest.Mock) => ({
  leave: () =>
    void fireEvent.click(screen.getAllByRole('button', { name: /^(Close|Done)$/ })[0] as HTMLElement),
  hasLeft: () => close.mock.calls.length > 0,
});

/** For what holds nobody: a bar or a button of a page. */
export const holdingNobody = { leave: () => undefined, hasLeft: () => true };

/** What the app says of money that moves between the person's own accounts, or to their bank. */
export const transferWords = {
  done: /Withdrawn to|Added to (Polymarket|Hyperliquid)|Converted to Cash|Transfer complete|has arrived|Already on|Choose your bank/,
  notSent:
    /Transaction failed|Nothing was (sent|signed)(?! again)|Nothing was converted|could not sign|could not be|Failed to sign/,
  unknown:
    /On its way|tell you when it arrives|still processing|in progress|Confirm to go on|Preparing your cash|not confirmed yet|outcome is unknown/i,
};
