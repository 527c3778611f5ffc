import { openScreen } from '@/frame/navigationGuard';

/** Opens the conversation with the support team. */
export const openSupport = () => openScreen('/support');

/** The same with a draft that names a payment, by the reference that support will ask for. */
export const openSupportAbout = (reference: string) =>
  openScreen({ pathname: '/support', params: { reference } });
