/** The browser prepares nothing: the canvas engine is a large download, fetched when a chart first needs it. */
export function SkiaShaderWarmup() {
  return null;
}
