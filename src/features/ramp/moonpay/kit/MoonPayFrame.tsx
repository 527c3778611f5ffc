import { type Ref, useEffect, useEffectEvent, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { RAMP_HOSTS } from '@/core/sdk/environment';
import { isHttpsUrl, isOnTrustedHost } from '@/core/sdk/trustedHosts';
import { WebView, type WebViewHandle, type WebViewRequest } from '@/platform/webView';
import { t } from '@/ui/language';
import { isTrustedRampMessageSource } from '../../web/rampNavigation';

/** A frame from which nothing has come by then has failed. */
const LONGEST_SILENCE_MS = 60_000;

/** What every frame may report: that it can be used, or that it has failed. */
export const frameBasics = [
  v.object({ kind: v.literal('ready') }),
  v.object({ kind: v.literal('error'), payload: v.optional(v.unknown()) }),
] as const;

export interface FrameError {
  kind: 'error';
  payload?: unknown;
  /** The frame itself has said nothing, or could not be shown: what was done in it is not known. */
  isSilence?: boolean;
}

interface MoonPayFrameProps<Event> {
  ref?: Ref<WebViewHandle>;
  url: string;
  /** The events that this frame reports. Others are dropped. */
  events: v.GenericSchema<unknown, Event>;
  onEvent: (event: NoInfer<Event> | FrameError) => void;
  title: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** One of the provider's own pages inside the checkout. Only pages of its origin are shown and heard. */
export function MoonPayFrame<Event>({ url, events, onEvent, ...view }: MoonPayFrameProps<Event>) {
  const isTrusted = isOnTrustedHost(url, RAMP_HOSTS.moonPayKit);
  const [isHeard, setHeard] = useState(false);
  const fail = useEffectEvent((message: string) =>
    onEvent({ kind: 'error', payload: { message }, isSilence: true }),
  );

  useEffect(() => {
    if (!isTrusted) fail(t('ramp.moonpay.frame.untrusted', 'MoonPay returned an untrusted address'));
  }, [isTrusted]);
  useEffect(() => {
    if (isHeard || !isTrusted) return;
    const timer = setTimeout(
      () => fail(t('ramp.moonpay.frame.silent', 'MoonPay did not answer. Please try again.')),
      LONGEST_SILENCE_MS,
    );
    return () => clearTimeout(timer);
  }, [isHeard, isTrusted]);

  if (!isTrusted) return null;
  const isOwn = (address: string) => isTrustedRampMessageSource(address, url);
  return (
    <WebView
      {...view}
      url={url}
      // A bank's page may stand in a frame of the provider's, never in its place.
      isAllowed={(address: string, { isTopFrame }: WebViewRequest) =>
        isTopFrame ? isOwn(address) : isHttpsUrl(address) || address.startsWith('about:')
      }
      onMessage={({ data, sourceUrl }) => {
        if (!isOwn(sourceUrl)) return;
        const event = v.safeParse(events, parseJson(data));
        if (!event.success) return;
        setHeard(true);
        onEvent(event.output);
      }}
      onError={({ description }) =>
        onEvent({
          kind: 'error',
          payload: {
            message: description || t('ramp.moonpay.frame.failed', 'MoonPay could not be loaded'),
          },
          isSilence: true,
        })
      }
    />
  );
}
