/** On the phone the system itself remembers where somebody was, and enters a page or a sheet that opens. */
export const keepFocus = (): (() => void) => () => undefined;
export const enterSheet = (): void => undefined;
export const enterPage =
  (_tabName?: string | null): (() => void) =>
  () =>
    undefined;
