export const TOOLTIP_DEFAULTS = {
  /** Pins the pills at the live edge while nobody scrubs. */
  alwaysShow: false,
  seriesPillPaddingX: 8,
  seriesPillPaddingY: 4,
  seriesPillDotSize: 6,
  seriesPillDotGap: 6,
  seriesPillLabelValueGap: 6,
  maxLabelChars: 16,
  timePillPaddingX: 8,
  timePillPaddingY: 3,
  timePillRadius: 8,
};

/** The pills at the crosshair. Both formatters are worklets. */
export type TooltipConfig = typeof TOOLTIP_DEFAULTS & {
  formatSeriesValue?: (value: number, id: string) => string;
  /** The seconds that one point covers; 0 shows one time. Estimated from the data unless given. */
  bucketSeconds?: number;
  formatTimeRange?: (from: number, to: number) => string;
  timePillBackground?: string;
  timePillColor?: string;
  timePillBorderColor?: string;
  seriesPillBackground?: string;
  seriesPillLabelColor?: string;
  seriesPillValueColor?: string;
  seriesPillBorderColor?: string;
};
