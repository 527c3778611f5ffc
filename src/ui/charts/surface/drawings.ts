import { loadChartFonts } from '../layers/chartFonts';
import { SeriesDrawing } from '../layers/SeriesDrawing';
import { SingleDrawing } from '../single/SingleDrawing';

const drawings = { SeriesDrawing, SingleDrawing };

export type Drawings = typeof drawings;

/** The charts' canvases, once they have all that they need to draw. */
export async function loadDrawings(): Promise<Drawings> {
  await loadChartFonts();
  return drawings;
}
