import { build } from './build';
import { withTimeLimit } from './timeLimit';
import type { ReloadScreen, UpdateState } from './updates';

/** A page is the newest one whenever it is loaded. */
const UP_TO_DATE: UpdateState = {
  isChecking: false,
  isUpdateAvailable: false,
  isDownloading: false,
  downloadProgress: 0,
  isUpdatePending: false,
};

export const useUpdateState = (): UpdateState => UP_TO_DATE;
export const checkForUpdate = async (): Promise<boolean> => false;
export const fetchUpdate = async (): Promise<void> => undefined;
export const reloadIntoUpdate = async (_screen?: ReloadScreen): Promise<void> => window.location.reload();

/** How long somebody who tries again may wait for the host. */
const LONGEST_WAIT_MS = 3000;

/** What the bundler's loader says of a script that did not come, or in whose place something else came. */
const MISSING_SCRIPT = /^(?:Loading module|Chunk) .*\/_expo\//;

/**
 * Whether a script is missing because the host has another build by now: then no second try brings it. Any other
 * failure is worth no reload, which takes away what people have typed.
 */
export async function isReplaced(failure: unknown): Promise<boolean> {
  if (!build.codeId || !(failure instanceof Error) || !MISSING_SCRIPT.test(failure.message)) return false;
  const page = await withTimeLimit(LONGEST_WAIT_MS, async (signal) =>
    (await fetch('/', { cache: 'no-store', signal })).text(),
  ).catch(() => '');
  return page.includes('/index-') && !page.includes(new URL(build.codeId).pathname);
}
