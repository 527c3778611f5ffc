const COLUMN_WIDTH = 430;
const WIDE_WINDOW = 600;
const LARGEST_PHONE = { long: 1000, short: 500 };

/** In a wide window the app is a column of a phone's width. A phone on its side keeps its whole screen. */
export function getAppWidth(windowWidth: number, windowHeight: number): number {
  const isPhoneOnItsSide = windowWidth <= LARGEST_PHONE.long && windowHeight <= LARGEST_PHONE.short;
  return windowWidth < WIDE_WINDOW || isPhoneOnItsSide ? windowWidth : COLUMN_WIDTH;
}
