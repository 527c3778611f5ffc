/** Shares in the little room that a book has: "1.2M", "12.0K", "250", "2.50", "0.5000". */
export function formatBookSize(size: number | undefined): string {
  if (size === undefined || !Number.isFinite(size)) return '--';
  if (size >= 1_000_000) return `${(size / 1_000_000).toFixed(1)}M`;
  if (size >= 1000) return `${(size / 1000).toFixed(1)}K`;
  return size.toFixed(size >= 100 ? 0 : size >= 1 ? 2 : 4);
}
