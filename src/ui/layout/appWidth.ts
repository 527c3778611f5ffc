/** On a device the app fills its window. */
export const getAppWidth = (windowWidth: number, _windowHeight: number): number => windowWidth;
