import medium from '@assets/fonts/deved/Figtree_500Medium.ttf';
import semiBold from '@assets/fonts/deved/Figtree_600SemiBold.ttf';
import { loadData, type SkFont, Skia } from '@shopify/react-native-skia';
import { NUVRA_TYPE_SIZE } from '@/ui/theme/tokens';

interface ChartFonts {
  /** Axes and tags. */
  axis: SkFont;
  /** Names, pills and badges. */
  label: SkFont;
  figure: SkFont;
}

const LABEL_SIZE = 12;

let fonts: ChartFonts | undefined;

/** Reads a typeface for canvases; the answer makes fonts of it, by size. */
export async function loadFace(file: typeof medium) {
  const face = await loadData(file, (data) => Skia.Typeface.MakeFreeTypeFaceFromData(data));
  if (!face) throw new Error("The charts' typeface can't be read");
  return (size: number) => {
    const font = Skia.Font(face, size);
    // Without these, letters snap to whole points and stand unevenly.
    font.setSubpixel(true);
    font.setLinearMetrics(true);
    return font;
  };
}

/** A canvas knows none of the app's fonts. They are read once, for all charts. */
export async function loadChartFonts(): Promise<void> {
  if (fonts) return;
  const [plain, strong] = await Promise.all([loadFace(medium), loadFace(semiBold)]);
  fonts ??= {
    axis: plain(NUVRA_TYPE_SIZE.small),
    label: strong(LABEL_SIZE),
    figure: strong(NUVRA_TYPE_SIZE.h2),
  };
}

export function getChartFonts(): ChartFonts {
  if (!fonts) throw new Error('A chart was drawn before its fonts were loaded');
  return fonts;
}

/** The text, or the English one where the typeface lacks its letters, as it does those of Korean and Chinese. */
export const drawable = (text: string, english: string): string =>
  getChartFonts().axis.getGlyphIDs(text).includes(0) ? english : text;
