import { canRequestStoreReview, requestStoreReview } from '@/platform/storeReview';
import { waitForFreeScreen } from './freeScreen';
import { deviceHome } from './stores/homes';

const SUCCESS_COUNT_KEY = 'nuvra-review-success-count-v1';
const LAST_PROMPT_KEY = 'nuvra-review-last-prompt-date-v1';
const PAUSE_MS = 90 * 86_400_000;
/** The person sees their success first. */
const DELAY_MS = 1500;

let isPrompting = false;

const storedNumber = (key: string) => Number.parseInt(deviceHome.fast.getItem(key) ?? '', 10) || 0;

/** Call it after a success: it asks for a store review, at most once in 90 days. Never fails. */
export async function maybeRequestReview(): Promise<void> {
  try {
    if (!(await canRequestStoreReview())) return;
    deviceHome.fast.setItem(SUCCESS_COUNT_KEY, String(storedNumber(SUCCESS_COUNT_KEY) + 1));
    if (!isPrompting && Date.now() - storedNumber(LAST_PROMPT_KEY) >= PAUSE_MS) await prompt();
  } catch {
    // Nothing depends on a review.
  }
}

async function prompt(): Promise<void> {
  isPrompting = true;
  try {
    await new Promise((resolve) => setTimeout(resolve, DELAY_MS));
    await waitForFreeScreen();
    await requestStoreReview();
    deviceHome.fast.setItem(LAST_PROMPT_KEY, String(Date.now()));
  } finally {
    isPrompting = false;
  }
}
