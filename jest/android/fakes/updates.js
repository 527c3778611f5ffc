// The native side of expo-updates. Nothing is on offer until a test sets `service.hasUpdate`.
const service = { hasUpdate: false, isReachable: true };
const idle = { isChecking: false, isUpdateAvailable: false, isDownloading: false, isUpdatePending: false };
let context = { ...idle, sequenceNumber: 0 };
let listener;

/** Native code tells of each step in a task of its own. */
function tell(change) {
  context = { ...context, ...change, sequenceNumber: context.sequenceNumber + 1 };
  listener?.({ context });
  return new Promise((resolve) => setTimeout(resolve));
}

const native = {
  initialContext: context,
  shouldDeferToNativeForAPIMethodAvailabilityInDevelopment: true,
  addListener(_event, next) {
    listener = next;
  },
  checkForUpdateAsync: jest.fn(async () => {
    await tell({ isChecking: true });
    await tell({ isChecking: false, isUpdateAvailable: service.hasUpdate });
    return { isAvailable: service.hasUpdate, isRollBackToEmbedded: false };
  }),
  fetchUpdateAsync: jest.fn(async () => {
    await tell({ isDownloading: true, downloadProgress: 0.5 });
    await tell({ isDownloading: false, isUpdatePending: service.isReachable });
    if (!service.isReachable) throw new Error('Failed to download new update');
    return { isNew: true };
  }),
  reload: jest.fn(async () => undefined),
};

function reset() {
  Object.assign(service, { hasUpdate: false, isReachable: true });
  return tell(idle);
}

module.exports = { native, service, reset };
