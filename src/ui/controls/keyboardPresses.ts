/** The phone presses by keyboard on its own. */
export const keyboardPresses: object = {};
