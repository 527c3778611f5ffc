import { isWorkletFunction } from 'react-native-worklets';
import type { ChartFormatter, CommonChartProps, DotOptions } from '../chartProps';
import { formatDayAndMinute, formatMinute, formatTime } from '../formatters';
import { TOOLTIP_DEFAULTS } from '../scrub/tooltipConfig';

/** A setting that is on, off or a record: the full record, or null when it is off. */
export function resolve<Given extends object, Defaults extends object>(
  given: boolean | Given | undefined,
  defaults: Defaults,
): (Defaults & Omit<Given, keyof Defaults>) | null {
  if (!given) return null;
  const stated = Object.entries(given === true ? {} : given).filter(([, value]) => value !== undefined);
  return { ...defaults, ...Object.fromEntries(stated) } as Defaults & Omit<Given, keyof Defaults>;
}

const PULSE = { interval: 2000, duration: 1200, maxRadius: 16, opacity: 0.45, strokeWidth: 1.5 };

export type DotConfig = ReturnType<typeof resolveDot>;

export function resolveDot(
  dot: CommonChartProps['dot'],
  pulse: CommonChartProps['pulse'],
  valueLine: boolean | undefined,
  mayMove: boolean,
) {
  const given: DotOptions = typeof dot === 'object' ? dot : {};
  const radius = given.radius ?? 4;
  const ring = resolve(given.ring ?? true, { width: 2 });
  return {
    show: dot !== false,
    radius,
    ring,
    outerRadius: dot === false ? 0 : radius + (ring?.width ?? 0),
    color: given.color,
    glow: resolve(given.glow, { radius: radius * 2.5, opacity: 0.35, blur: 5 }),
    pulse: resolve(mayMove && (given.pulse ?? pulse ?? true), PULSE),
    valueLine: given.valueLine ?? valueLine ?? false,
    valueLabel: given.valueLabel ?? false,
    spreadLabels: given.spreadLabels ?? false,
  };
}

export function resolveScrub(scrub: CommonChartProps['scrub']) {
  const config = resolve(scrub ?? true, { clampToPlot: true });
  return config && { ...config, tooltip: resolve(config.tooltip ?? true, TOOLTIP_DEFAULTS) };
}

/** As exact as the window makes sense of. */
export function defaultTimeFormatter(timeWindow: number): ChartFormatter {
  if (timeWindow <= 3600) return formatTime;
  return timeWindow <= 43_200 ? formatMinute : formatDayAndMinute;
}

/** A browser runs any function, so the mistake would first show on a phone, as a crash. */
export function checkFormatter(name: string, formatter: ChartFormatter | undefined): void {
  if (__DEV__ && formatter && !isWorkletFunction(formatter)) {
    throw new Error(`A chart's ${name} runs on the UI thread: begin it with 'worklet'`);
  }
}
