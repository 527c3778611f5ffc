/** An address, or what the bundler makes of a picture of the app's own. */
export type PictureSource = string | number;

/** What to draw for a source: nothing while it is on its way. */
export const usePicture = (source: PictureSource): PictureSource | 'failed' | undefined => source;
