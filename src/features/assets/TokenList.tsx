import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, useEffect, useRef } from 'react';
import { Keyboard, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Text } from '@/ui/text/Text';
import type { TokenListItem } from './tokenListItem';

interface TokenListProps<Token> extends Pick<SheetControls, 'scrollRef'> {
  items: readonly TokenListItem<Token>[];
  getTokenKey: (token: Token) => string;
  renderToken: (token: Token) => ReactElement;
  /** Names what narrows the list. When it changes, the list is back at its top. */
  filterKey: string;
  header?: ReactElement | null;
  footer?: ReactElement | null;
  /** Stands in the list while it has no items. */
  placeholder: ReactElement;
  testID: string;
}

/**
 * The recycled list of both pickers. It stays while it is loading, empty or failed: the native sheet looks for its
 * scrolling part only when it comes up.
 */
export function TokenList<Token>({
  items,
  getTokenKey,
  renderToken,
  filterKey,
  header,
  footer,
  placeholder,
  scrollRef,
  testID,
}: TokenListProps<Token>) {
  const { spacing } = useUnistyles().theme;
  const list = useRef<FlashListRef<TokenListItem<Token>>>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key is the occasion, not an input.
  useEffect(() => {
    list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [filterKey]);

  return (
    <View style={styles.frame}>
      <FlashList
        ref={(instance) => {
          list.current = instance;
          scrollRef?.(instance);
        }}
        testID={testID}
        data={items}
        keyExtractor={(item) => (item.kind === 'section' ? `section-${item.id}` : getTokenKey(item.token))}
        getItemType={(item) => item.kind}
        renderItem={({ item }) =>
          item.kind === 'token' ? renderToken(item.token) : <SectionTitle title={item.title} />
        }
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        ListEmptyComponent={<View style={styles.placeholder}>{placeholder}</View>}
        // Otherwise the list would follow its first row when a search is cleared.
        maintainVisibleContentPosition={{ disabled: true }}
        // The first tap picks a token, also while the keyboard is up.
        keyboardShouldPersistTaps="handled"
        // Not `keyboardDismissMode`: in the browser that takes the field's focus at every return to the top.
        onScrollBeginDrag={() => Keyboard.dismiss()}
        nestedScrollEnabled
        contentContainerStyle={{ paddingHorizontal: spacing.sm, paddingBottom: spacing.xxl }}
      />
    </View>
  );
}

function SectionTitle({ title }: { title: string }) {
  return (
    <Text variant="caption" fontWeight="bold" accessibilityRole="header" style={styles.section}>
      {title}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { flex: 1, minHeight: 0 },
  placeholder: { paddingTop: theme.spacing.xxl },
  section: {
    paddingHorizontal: theme.spacing.md,
    paddingTop: theme.spacing.lg,
    paddingBottom: theme.spacing.sm,
  },
}));
