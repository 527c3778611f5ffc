import { isAuthReturn } from '@/platform/authReturn';

/** What the system hands the running app as a link. Answers to a page that the app has shown open no screen. */
export function redirectSystemPath({ path, initial }: { path: string; initial: boolean }): string | null {
  if (!isAuthReturn(path)) return path;
  return initial ? '/' : null;
}
