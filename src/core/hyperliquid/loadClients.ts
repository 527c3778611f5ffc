/** The way to the exchange's clients from code that must stay light: the library loads with the first call. */
export const loadClients = () => import('./clients');

export const loadInfoClient = async () => (await loadClients()).getInfoClient();

export const loadSubscriptionClient = async () => (await loadClients()).getSubscriptionClient();
