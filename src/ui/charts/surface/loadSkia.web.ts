import { withTimeLimit } from '@/platform/timeLimit';

/** Seven megabytes take a while over a slow network. */
const DOWNLOAD_MS = 5 * 60_000;

let loading: Promise<void> | undefined;

async function fetchAndStart(): Promise<void> {
  // Skia remembers a failed start for good, so it is only started once its engine has arrived.
  const [{ LoadSkiaWeb }, engine] = await Promise.all([
    import('@shopify/react-native-skia/lib/module/web/LoadSkiaWeb'),
    withTimeLimit(DOWNLOAD_MS, async (signal) => {
      const response = await fetch('/canvaskit.wasm', { signal });
      return response.ok ? await response.blob() : undefined;
    }),
  ]);
  if (engine?.type !== 'application/wasm') throw new Error('canvaskit.wasm is not served');
  const address = URL.createObjectURL(engine);
  try {
    await LoadSkiaWeb({ locateFile: () => address });
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Await this before importing a file that draws with Skia. After a failure the next call asks again. */
export function loadSkia(): Promise<void> {
  loading ??= fetchAndStart().catch((error: unknown) => {
    loading = undefined;
    throw error;
  });
  return loading;
}
