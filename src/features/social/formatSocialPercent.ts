/** A percentage with one decimal place. The sign follows the value, not the digits that are shown. */
export function formatSocialPercent(
  value: number | null | undefined,
  { signed = false }: { signed?: boolean } = {},
): string {
  if (value === null || value === undefined || !Number.isFinite(value)) return '—';
  const sign = value < 0 ? '-' : signed && value > 0 ? '+' : '';
  return `${sign}${Math.abs(value).toFixed(1)}%`;
}
