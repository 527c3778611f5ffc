/** The chart kit's surface. A screen that needs one chart imports that chart's own file, and loads less. */
export { useDegen } from './degen/useMultiSeriesDegen';
export { formatTime, formatValue } from './formatters';
export { LiveChart } from './LiveChart';
export { LiveChartSeries } from './LiveChartSeries';
export { LiveChartTransition } from './LiveChartTransition';
export { MONO_FONT_FAMILY } from './legend/monoFont';
export { usePriceY, useTimeX } from './overlayContext';
export { useTradeStream } from './single/useTradeStream';
