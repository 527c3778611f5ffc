// Shapes are elements that draw nothing. A function of Skia that the app begins to use is added here.
const SHAPES = [
  'BlurMask',
  'Canvas',
  'Circle',
  'DashPathEffect',
  'Fill',
  'Group',
  'Line',
  'LinearGradient',
  'Path',
  'Rect',
  'RoundedRect',
  'Text',
];

/** Every letter is half as wide as it is high. */
class Font {
  constructor(size) {
    this.size = size;
  }
  measureText(text) {
    return { x: 0, y: -this.size, width: (text.length * this.size) / 2, height: this.size };
  }
  getGlyphIDs(text) {
    return Array.from(text, (letter) => (letter.charCodeAt(0) < 0x1100 ? 1 : 0));
  }

  getMetrics() {
    return { ascent: -this.size, descent: this.size / 4, leading: 0 };
  }
  setSubpixel() {}
  setLinearMetrics() {}
}

module.exports = {
  ...Object.fromEntries(SHAPES.map((name) => [name, `Sk${name}`])),
  vec: (x, y) => ({ x, y }),
  select: (value, key) => ({ __sv: value, __key: key }),
  loadData: async (_source, read) => read({}),
  Skia: { Font: (_face, size) => new Font(size), Typeface: { MakeFreeTypeFaceFromData: () => ({}) } },
};
