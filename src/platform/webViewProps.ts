import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** How a page, or a frame in it, wants to leave for another address. */
export interface WebViewRequest {
  isTopFrame: boolean;
  /** "click", "formsubmit" or "other". Android doesn't know, and says "other". */
  navigationType: string;
}

export interface WebViewMessage {
  data: string;
  /** The address, or only the origin, of the page that posted it. Check it before believing the message. */
  sourceUrl: string;
}

export interface WebViewFailure {
  /** The platform's own words, or empty. */
  description: string;
  /** The HTTP status of a page that did arrive. */
  status?: number;
}

export interface WebViewHandle {
  /** The page hears it as a "message" event. */
  post(text: string): void;
  /** Loads the current page again. */
  reload(): void;
}

/** Somebody else's page inside the app: a web view on the phone, a frame in the browser. */
export interface WebViewProps {
  ref?: Ref<WebViewHandle>;
  url: string;
  /** The gate: asked before every address but the first. What it refuses does not load. */
  isAllowed: (url: string, request: WebViewRequest) => boolean;
  onMessage?: (message: WebViewMessage) => void;
  /** A page begins to load. */
  onLoadStart?: (url: string) => void;
  onLoad?: (url: string) => void;
  /** The view shows another address. Pages also change their own without loading. */
  onAddress?: (url: string) => void;
  /** The page opens a window of its own. Unless this answers true, it comes up in the device's browser. */
  onNewWindow?: (url: string) => boolean;
  onError?: (failure: WebViewFailure) => void;
  /** Runs in every page, before its content and again after it. Browsers can't do this. */
  injectedScript?: string;
  /** The phone's back button leads to the page before, while there is one. Default false. */
  takesBackButton?: boolean;
  /** Default true. */
  scrollEnabled?: boolean;
  /** What screen readers call the frame. */
  title: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}
