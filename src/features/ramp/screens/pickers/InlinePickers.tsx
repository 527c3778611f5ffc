import { type ReactNode, useRef, useState } from 'react';
import type { ScrollViewInstance } from 'react-native';
import { InlineSheet } from '@/frame/sheets/InlineSheet';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useTranslation } from '@/ui/language';
import type { PaymentMethodPayload, RampStateSelectorPayload } from '../pickerPayloads';
import { PaymentMethodPicker } from './PaymentMethodPicker';
import { RampStateSelector } from './RampStateSelector';

interface InlinePickersProps {
  /** Each is open while it is given. */
  state?: RampStateSelectorPayload;
  paymentMethod?: PaymentMethodPayload;
}

/** The pickers of a full screen, which has no shared sheets over it. */
export function InlinePickers({ state, paymentMethod }: InlinePickersProps) {
  const { t } = useTranslation();
  return (
    <>
      <Picker
        name="buy-state-selector"
        title={t('ramp.state.title', 'Select state')}
        detents={[0.72]}
        payload={state}
        draw={(payload, controls) => <RampStateSelector {...payload} {...controls} />}
      />
      <Picker
        name="buy-payment-methods"
        title={t('sheets.paymentMethod.title', 'Pay with')}
        payload={paymentMethod}
        draw={(payload, controls) => <PaymentMethodPicker {...payload} {...controls} />}
      />
    </>
  );
}

interface PickerProps<Payload> {
  name: string;
  title: string;
  detents?: number[];
  payload?: Payload;
  draw: (payload: Payload, controls: SheetControls) => ReactNode;
}

function Picker<Payload extends { onClose?: () => void }>({ payload, draw, ...sheet }: PickerProps<Payload>) {
  const scrollable = useRef<ScrollViewInstance>(null);
  // It stays drawn on its way down.
  const [shown, setShown] = useState(payload);
  if (payload && payload !== shown) setShown(payload);
  const close = () => payload?.onClose?.();
  return (
    <InlineSheet {...sheet} open={payload !== undefined} onClose={close} scrollRef={scrollable}>
      {shown &&
        draw(shown, {
          onClose: close,
          scrollRef: (view) => {
            scrollable.current = view as ScrollViewInstance | null;
          },
        })}
    </InlineSheet>
  );
}
