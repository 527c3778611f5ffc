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
