/** Lets the page open a window, and gives as much as a page gets to see of one. */
export function letWindowOpen() {
  const opened = { opener: {}, location: { href: '' }, close: jest.fn() };
  const open = jest.spyOn(window, 'open').mockReturnValue(opened as unknown as Window);
  return { open, opened };
}
