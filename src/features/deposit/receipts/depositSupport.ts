let openSupport: (() => void) | undefined;

/** The shell hands over the way to the support inbox. Until then nothing offers help. */
export function provideDepositSupport(open: typeof openSupport): void {
  openSupport = open;
}

export const getDepositSupport = (): typeof openSupport => openSupport;
