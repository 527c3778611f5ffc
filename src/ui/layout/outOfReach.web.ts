/** Takes a view with all it holds away from screen readers and from the keyboard. */
export const outOfReach = (isCovered: boolean): object => ({ inert: isCovered });
