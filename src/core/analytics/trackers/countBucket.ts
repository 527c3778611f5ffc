type CountBucket = '0' | '1_3' | '4_10' | '11_plus';

/** Counts are reported only roughly, so that they cannot single anybody out. */
export function countBucket(count: number | null | undefined): CountBucket {
  if (count === undefined) return '11_plus';
  if (count === null || count <= 0) return '0';
  if (count <= 3) return '1_3';
  return count <= 10 ? '4_10' : '11_plus';
}
