/** Only browsers take such room into account. */
export const focusRoom = (_top: number, _bottom: number): object => ({});
