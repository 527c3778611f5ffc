/**
 * Every card is drawn this many points wide, whatever the phone, and scaled as a whole to fit the screen. So the
 * picture that is sent looks the same from everywhere.
 */
export const CARD_WIDTH = 400;

/** Of the picture that is sent, in pixels. */
export const EXPORT_WIDTH = 1200;
