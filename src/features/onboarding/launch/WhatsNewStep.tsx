import { useEffect, useEffectEvent, useState } from 'react';
import type { LaunchModalProps } from './LaunchStepModal';
import { setLastSeenWhatsNewId } from './lastSeenWhatsNew';
import { WhatsNewModal } from './WhatsNewModal';
import { useWhatsNew } from './whatsNew';

/** Shows the present announcement, once on this device. */
export function WhatsNewStep({ visible, onClose, onDismiss }: LaunchModalProps) {
  const { data } = useWhatsNew();
  // The next one may arrive while this one is being read.
  const [announcement] = useState(data);
  const begin = useEffectEvent(() => {
    if (announcement) void setLastSeenWhatsNewId(announcement.id);
    else onDismiss();
  });
  useEffect(() => begin(), []);
  if (!announcement) return null;
  return <WhatsNewModal visible={visible} onClose={onClose} onDismiss={onDismiss} data={announcement} />;
}
