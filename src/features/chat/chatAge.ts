/** How long ago something was, in its largest unit: "5m". The letters are the same in every language. */
export function formatChatAge(then: string, now: number): string {
  const seconds = Math.floor(Math.max(0, now - Date.parse(then)) / 1000);
  // What has no readable time has no age.
  if (Number.isNaN(seconds)) return '';
  if (seconds < 60) return `${seconds}s`;
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${minutes}m`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours}h` : `${Math.floor(hours / 24)}d`;
}
