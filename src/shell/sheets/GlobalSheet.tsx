import { TrueSheet, type TrueSheetProps } from '@lodev09/react-native-true-sheet';
import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isRecord, readText } from '@/core/records';
import { useContentFit } from '@/frame/sheets/contentFit';
import { presentNativeSheet } from '@/frame/sheets/nativeSheets';
import {
  dismissSheet,
  finalizeSheetDismissal,
  isSheetClosing,
  noteSheetClosing,
} from '@/frame/sheets/presentSheet';
import { SheetContent } from '@/frame/sheets/screenSheet';
import type { SheetId } from '@/frame/sheets/sheetIds';
import {
  callPayload,
  type SheetOpening,
  useSheetPayload,
  useSheetPayloadStore,
} from '@/frame/sheets/sheetStore';
import { useArrival } from '@/frame/sheets/useArrival';
import { useTranslation } from '@/ui/language';
import { useIsSlow } from '@/ui/late';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { enterSheet } from '../keyboardFocus';
import { isSheetDismissBlocked } from './registry';
import { SheetBody } from './SheetBody';
import type { GlobalSheetEntry } from './sheetTable';

/** What every shared sheet starts from; its own settings win. */
const commonProps = {
  insetAdjustment: 'automatic',
  presentation: 'page',
  grabber: true,
  dimmed: true,
  dismissible: true,
  initialDetentAnimated: false,
} as const;

interface GlobalSheetProps {
  sheetId: SheetId;
  opening: SheetOpening;
  entry: GlobalSheetEntry;
  isTopmost: boolean;
}

/** One opening of one shared sheet. It waits a moment for its content, so that it comes up at its full height. */
export function GlobalSheet(props: GlobalSheetProps) {
  const { content } = props.entry;
  const isLoaded = useSyncExternalStore(content.subscribe, content.current) !== undefined;
  const isSlow = useIsSlow(!isLoaded);
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    // The sheet's body asks once more, and tells of a failure.
    content.load().catch(() => setDue(true));
  }, [content]);
  // Sheets come up in the order of opening, so one that has another above it can't wait.
  if (!isDue && (isLoaded || isSlow || !props.isTopmost)) setDue(true);
  return isDue ? <NativeSheet {...props} isLoaded={isLoaded} /> : null;
}

type Scrollable = NonNullable<TrueSheetProps['scrollableRef']>['current'];

/** Comes up when it is drawn and lives until the sheet is gone. */
function NativeSheet({
  sheetId,
  opening,
  entry,
  isTopmost,
  isLoaded,
}: GlobalSheetProps & { isLoaded: boolean }) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { width } = useAppDimensions();
  const payload = useSheetPayload(sheetId);
  const arrival = useArrival();
  const scrollableRef = useRef<Scrollable>(null);
  const scrollRef = (scrollable: object | null) => {
    scrollableRef.current = scrollable as Scrollable;
  };

  /** A sheet that doesn't come up counts as closed, or the screen behind it would stay out of reach. */
  const present = useEffectEvent(async (isWanted: () => boolean) => {
    const hasCome = await arrival.follow(presentNativeSheet(sheetId, isWanted));
    if (!hasCome && isWanted()) finalizeSheetDismissal(sheetId, opening);
  });

  useEffect(() => {
    let isMounted = true;
    const isWanted = () => isMounted && isOpen(sheetId, opening);
    const frame = requestAnimationFrame(() => void present(isWanted));
    return () => {
      isMounted = false;
      cancelAnimationFrame(frame);
    };
  }, [sheetId, opening]);

  // The sheet above is gone. If this one goes with it, asking for it would bring it up again.
  const wasTopmost = useRef(isTopmost);
  useEffect(() => {
    const isWanted = () => isOpen(sheetId, opening) && !isSheetClosing(sheetId);
    if (isTopmost && !wasTopmost.current) void present(isWanted);
    wasTopmost.current = isTopmost;
  }, [isTopmost, sheetId, opening]);

  // A loader on screen is not yet what the opener waits for.
  const owesPresented = useRef(false);
  const tellPresented = useEffectEvent(() => callPayload(payload, 'onSheetDidPresent'));
  useEffect(() => {
    if (!isLoaded || !owesPresented.current) return;
    owesPresented.current = false;
    tellPresented();
  }, [isLoaded]);

  const { content, sheetProps } = entry;
  const fields = typeof payload === 'object' ? payload : undefined;
  const onClose = () => void dismissSheet(sheetId).catch(() => undefined);
  const isAuto = sheetProps.detents?.[0] === 'auto';
  const fit = useContentFit(isAuto);
  return (
    <TrueSheet
      {...commonProps}
      scrollableRef={scrollableRef}
      {...sheetProps}
      name={sheetId}
      style={fit}
      dismissible={sheetProps.dismissible !== false && !isSheetDismissBlocked(sheetId, payload)}
      cornerRadius={theme.layout.sheetRadius}
      backgroundColor={theme.colors.container}
      grabberOptions={{ color: theme.semanticColors.separator.strong }}
      accessibilityOptions={{
        grabberLabel: t('sheet.grabber', 'Close sheet'),
        paneTitle: (isRecord(payload) && readText(payload.title)) || entry.title(t),
      }}
      onWillPresent={arrival.note}
      onDidPresent={() => {
        arrival.note();
        enterSheet();
        if (isLoaded) callPayload(payload, 'onSheetDidPresent');
        else owesPresented.current = true;
      }}
      onWillDismiss={() => noteSheetClosing(sheetId, opening)}
      onDidDismiss={() => finalizeSheetDismissal(sheetId, opening)}
    >
      <SheetContent
        autoDetent={isAuto}
        style={[!entry.supportsNativeLayout && styles.content, { width: Math.min(width, MAX_WIDTH) }]}
      >
        <SheetBody sheetId={sheetId} content={content} props={{ ...fields, scrollRef, onClose }} />
      </SheetContent>
    </TrueSheet>
  );
}

/** Wider screens show a sheet as a column of this width. */
const MAX_WIDTH = 640;

const isOpen = (id: SheetId, opening: SheetOpening): boolean =>
  useSheetPayloadStore.getState().openings.get(id) === opening;

const styles = StyleSheet.create((theme) => ({
  content: { paddingTop: theme.spacing.sm },
}));
