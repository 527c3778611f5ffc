import { isPushOffered } from '@/core/pushRegistration';
import type { Translate } from '@/ui/language';

/** Why no alert can reach this device, and what helps. */
export const explainNoPush = (t: Translate): string =>
  isPushOffered()
    ? t(
        'settings.notifications.enableError',
        'Push alerts could not be enabled. Check notification permission in device settings and try again.',
      )
    : t(
        'settings.notifications.phoneOnly',
        'Browsers get no alerts from Nuvra. Turn them on in the phone app.',
      );
