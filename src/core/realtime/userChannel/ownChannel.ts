let isConnected = false;

/** Whether news of the managed account's orders arrives by itself. If not, it has to be fetched. */
export const isOwnChannelConnected = (): boolean => isConnected;

export function setOwnChannelConnected(connected: boolean): void {
  isConnected = connected;
}
