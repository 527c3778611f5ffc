/** On the phone the system itself remembers where somebody was, and enters a sheet that opens. */
export const keepFocus = (): (() => void) => () => undefined;
export const enterSheet = (): void => undefined;
