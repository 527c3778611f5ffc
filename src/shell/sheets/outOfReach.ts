/** Takes a view with all it holds away from screen readers. Touches don't get there anyway. */
export const outOfReach = (isCovered: boolean): object => ({ 'aria-hidden': isCovered });
