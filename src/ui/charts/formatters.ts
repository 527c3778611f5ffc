/** The charts' own formatters. All are worklets; times are seconds, written in the device's time zone. */

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

function twoDigits(number: number): string {
  'worklet';
  return String(number).padStart(2, '0');
}

/** "104.25", "0.0412", "68,250". */
export function formatValue(value: number): string {
  'worklet';
  if (!Number.isFinite(value)) return '--';
  const size = Math.abs(value);
  if (size >= 1000) return value.toFixed(0).replace(/\B(?=(\d{3})+$)/g, ',');
  return value.toFixed(size > 0 && size < 0.1 ? 4 : 2);
}

/** A chance between 0 and 1: "42%", "42.5%". */
export function formatChanceWorklet(value: number): string {
  'worklet';
  return Number.isFinite(value) ? `${Math.round(value * 1000) / 10}%` : '--';
}

/** "14:05". */
export function formatMinute(time: number): string {
  'worklet';
  if (!Number.isFinite(time)) return '--';
  const date = new Date(time * 1000);
  return `${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}

/** "14:05:09". */
export function formatTime(time: number): string {
  'worklet';
  if (!Number.isFinite(time)) return '--';
  return `${formatMinute(time)}:${twoDigits(new Date(time * 1000).getSeconds())}`;
}

/** "Jun 29". */
export function formatDayWorklet(time: number): string {
  'worklet';
  if (!Number.isFinite(time)) return '--';
  const date = new Date(time * 1000);
  return `${MONTHS[date.getMonth()]} ${date.getDate()}`;
}

/** "Jun 29, 14:05". */
export function formatDayAndMinute(time: number): string {
  'worklet';
  return Number.isFinite(time) ? `${formatDayWorklet(time)}, ${formatMinute(time)}` : '--';
}
