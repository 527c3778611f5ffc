// expo-notifications as a whole: its token comes from a service that tests can't reach. `phone` is for tests.
const received = new Set();
const tapped = new Set();
let handler;

const notification = (identifier, data, date = 0) => ({ date, request: { identifier, content: { data } } });
const listen = (listeners) => (listener) => {
  listeners.add(listener);
  return { remove: () => listeners.delete(listener) };
};

const phone = {
  permission: 'undetermined',
  token: 'push-token-of-this-phone',
  lastTap: null,
  /** Gives how the app wants it shown. */
  receive(id, data) {
    for (const listener of received) listener(notification(id, data));
    return handler.handleNotification(notification(id, data));
  },
  tap(id, data, sentAt) {
    const response = { notification: notification(id, data, sentAt) };
    phone.lastTap = response;
    for (const listener of tapped) listener(response);
  },
};

module.exports = {
  phone,
  AndroidImportance: { MAX: 7 },
  setNotificationChannelAsync: jest.fn(async () => null),
  // As Android says of one that was never asked for.
  getPermissionsAsync: jest.fn(async () => ({
    status: phone.permission === 'undetermined' ? 'denied' : phone.permission,
  })),
  requestPermissionsAsync: jest.fn(async () => {
    if (phone.permission === 'undetermined') phone.permission = 'granted';
    return { status: phone.permission };
  }),
  getExpoPushTokenAsync: jest.fn(async () => ({ data: phone.token })),
  setNotificationHandler(next) {
    handler = next;
  },
  addNotificationReceivedListener: listen(received),
  addNotificationResponseReceivedListener: listen(tapped),
  getLastNotificationResponse: () => phone.lastTap,
  clearLastNotificationResponse() {
    phone.lastTap = null;
  },
};
