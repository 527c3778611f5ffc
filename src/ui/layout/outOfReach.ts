/**
 * Takes a view with all it holds away from screen readers. Touches don't get there anyway. The view is always one of its
 * own: Android would move all screens into and out of it otherwise, and build every one of them anew for each sheet.
 */
export const outOfReach = (isCovered: boolean): object => ({ 'aria-hidden': isCovered, collapsable: false });
