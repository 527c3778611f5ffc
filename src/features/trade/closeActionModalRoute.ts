import { goBack } from '@/frame/goBack';

/** Leaves a full-screen modal: to the screen below, or to a fallback when a link opened it and nothing is below. */
export const closeActionModalRoute = goBack;
