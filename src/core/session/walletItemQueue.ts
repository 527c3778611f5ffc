import { SerialQueue } from '@/platform/SerialQueue';

/**
 * Guards the secure items that begin with "nuvra_mpc_". The wallet keeps its ids and keys there, and a sign-in
 * deletes what earlier versions of the app left there. Both go through this queue, so that the clean-up of the old
 * never deletes the new.
 */
export const walletItemQueue = new SerialQueue();
