import * as BackgroundTask from 'expo-background-task';
import * as TaskManager from 'expo-task-manager';
import { checkForUpdate, fetchUpdate } from './updates';

const TASK = 'nuvra.background-update';
const EVERY_MINUTES = 12 * 60;

// The system starts the bundle without any screen for this, so the entry file loads this one. It only downloads: a
// reload could cut off a payment.
TaskManager.defineTask(TASK, async () => {
  try {
    if (await checkForUpdate()) await fetchUpdate();
    return BackgroundTask.BackgroundTaskResult.Success;
  } catch {
    return BackgroundTask.BackgroundTaskResult.Failed;
  }
});

/** Has the system fetch updates now and then while the app is closed. Never fails. */
export async function registerBackgroundUpdateTask(): Promise<void> {
  try {
    await BackgroundTask.registerTaskAsync(TASK, { minimumInterval: EVERY_MINUTES });
  } catch {
    // Updates are still fetched while the app is open.
  }
}
