import type { PushNotice } from './push';

const unavailable = () => Promise.reject(new Error('Browsers get no push'));
const never = (_listener: (notice: PushNotice) => void) => (): void => undefined;

export const canReceivePush = (): boolean => false;
export const createDefaultChannel = async (): Promise<void> => undefined;
export const readPushPermission: () => Promise<string> = unavailable;
export const askForPushPermission: () => Promise<string> = unavailable;
export const getPushToken: () => Promise<string> = unavailable;
export const setPushPresentation = (_shouldShow: (notice: PushNotice) => boolean): void => undefined;
export const subscribeToPush = never;
export const subscribeToPushTaps = never;
export const getLastPushTap = (): PushNotice | null => null;
export const clearLastPushTap = (): void => undefined;
