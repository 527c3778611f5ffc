import { openScreen } from '@/frame/navigationGuard';

/** Adds cash to the managed account. Once it has come, it can be moved on to the linked account it is meant for. */
export const openDepositFor = (moveTo: string | undefined): void =>
  openScreen({ pathname: '/funding/deposit', params: { destination: 'polymarket', moveTo } });
