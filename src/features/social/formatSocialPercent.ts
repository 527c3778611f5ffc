import { getSign } from '@/core/figures';
/** A percentage with one decimal place. The sign follows the value, not the digits that are shown. */
export function formatSocialPercent(
  value: number | null | undefined,
  { signed = false }: { signed?: boolean } = {},
): string {
  if (value === null || value === undefined || !Number.isFinite(value)) return '—';
  const size = Math.abs(value).toFixed(1);
  return `${getSign(value, size, signed ? '+' : '')}${size}%`;
}
