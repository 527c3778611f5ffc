import { Review } from '@/core/wallet/signing/review';

/** For tests of the keys themselves: they sign whatever they get. */
// biome-ignore lint/suspicious/noExplicitAny: it stands for the review of every kind of request.
export const anything = new Review<any>('anything', () => []);
