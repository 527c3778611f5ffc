import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SelectorToken } from '@/core/assets/selector/selectorToken';
import { getListState } from '@/core/query/readState';
import { useListedTokens } from '@/core/sdk/listedTokens';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Avatar } from '@/ui/display/Avatar';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { SaveFooter } from '../kit/SaveFooter';
import { TokenAvatar } from './TokenAvatar';
import { type AvatarChoiceOptions, useAvatarChoice } from './useAvatarChoice';

/** More would take long to draw, and nobody looks that far. */
const MOST_TOKENS = 60;

export interface ChangeAvatarSheetProps extends AvatarChoiceOptions {
  /** False where a header stands above it already. */
  showHeader?: boolean;
  scrollRef?: (scrollable: object | null) => void;
  /** Stand for somebody without a picture. */
  initials?: string;
}

/** Where somebody takes a photo of their own, or a coin's logo, for their picture. */
export function ChangeAvatarSheet({
  showHeader = true,
  scrollRef,
  initials,
  ...options
}: ChangeAvatarSheetProps) {
  const { t } = useTranslation();
  const paddingBottom = useBottomSafeArea();
  const choice = useAvatarChoice(options);
  const catalog = useListedTokens();
  const tokens = pickLogos(catalog.data);
  const coins = getListState(tokens.length, [
    // Until it has come, its data is an empty list.
    { data: catalog.dataUpdatedAt || undefined, isError: catalog.isError },
  ]);
  const isBusy = choice.isPicking || choice.isSaving;
  return (
    <View style={[styles.sheet, { paddingBottom }]} testID="avatar">
      {showHeader ? (
        <SheetHeader title={t('sheets.avatar.title', 'Profile picture')} onClose={options.onClose} />
      ) : null}
      <ScrollView ref={scrollRef} contentContainerStyle={styles.content}>
        <View style={styles.preview} testID="avatar.preview">
          <Avatar source={choice.chosen || null} initials={initials} size={responsiveSize(96)} />
        </View>
        <View style={styles.actions}>
          <Button
            loading={choice.isPicking}
            disabled={choice.isSaving}
            onPress={() => void choice.pickPhoto()}
            style={[styles.action, isBusy && styles.resting]}
            testID="avatar.photo"
          >
            {t('sheets.avatar.photo', 'Choose photo')}
          </Button>
          <Button
            variant="ghost"
            disabled={isBusy || !choice.chosen}
            onPress={() => choice.choose('')}
            style={[styles.action, Boolean(choice.chosen) && styles.removal]}
            testID="avatar.remove"
          >
            {t('sheets.avatar.remove', 'Remove')}
          </Button>
        </View>
        <Text variant="bodySmall" fontWeight="semiBold" accessibilityRole="header">
          {t('sheets.avatar.coins', 'Or take a coin')}
        </Text>
        {coins === 'rows' ? (
          <View role="radiogroup" style={styles.grid}>
            {tokens.map((token) => (
              <TokenCell
                key={token.logoURI}
                token={token}
                isChosen={token.logoURI === choice.chosen}
                disabled={isBusy}
                onPress={() => choice.choose(token.logoURI)}
              />
            ))}
          </View>
        ) : coins === 'failed' ? (
          <LoadFailure
            title={t('sheets.tokenSelector.failedTitle', 'Couldn’t load tokens')}
            onRetry={() => void catalog.refetch()}
            testID="avatar.coins.error"
          />
        ) : (
          <View style={styles.empty}>
            <Text variant="bodySmall" color="secondary" align="center">
              {coins === 'loading'
                ? t('sheets.avatar.noCoins', 'The coins are still on their way.')
                : t('sheets.tokenSelector.empty', 'No tokens found')}
            </Text>
          </View>
        )}
      </ScrollView>
      <SaveFooter
        form="avatar"
        error={choice.error}
        isSaving={choice.isSaving}
        canSave={choice.canSave && !choice.isPicking}
        onSave={() => void choice.save()}
        leave={{
          label: t('sheets.avatar.cancel', 'Cancel'),
          onPress: options.onClose,
          testID: 'avatar.cancel',
        }}
      />
    </View>
  );
}

type TokenWithLogo = SelectorToken & { logoURI: string };

/** One token for each logo: two chains' USDC would look the same. */
function pickLogos(tokens: readonly SelectorToken[]): TokenWithLogo[] {
  const byLogo = new Map<string, TokenWithLogo>();
  for (const token of tokens) {
    const { logoURI } = token;
    if (logoURI && !byLogo.has(logoURI)) byLogo.set(logoURI, { ...token, logoURI });
  }
  return [...byLogo.values()].slice(0, MOST_TOKENS);
}

interface TokenCellProps {
  token: TokenWithLogo;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
}

function TokenCell({ token, isChosen, disabled, onPress }: TokenCellProps) {
  const { colors } = useUnistyles().theme;
  const { logoURI, chainID, address } = token;
  const symbol = token.symbol ?? undefined;
  return (
    <MotionPressable
      accessibilityRole="radio"
      accessibilityLabel={token.name || symbol || address}
      accessibilityState={{ checked: isChosen }}
      disabled={disabled}
      onPress={onPress}
      testID={`avatar.token.${symbol}`}
      style={styles.cell}
    >
      <View>
        <TokenAvatar size={responsiveSize(60)} {...{ chainID, logoURI, symbol, address }} />
        {isChosen && (
          <View style={styles.check}>
            <NativeIcon name="checkmark" size={responsiveSize(16)} color={colors.primaryContent} />
          </View>
        )}
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flex: 1 },
  content: {
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingVertical: theme.spacing.lg,
  },
  preview: { alignSelf: 'center' },
  actions: { flexDirection: 'row', gap: theme.spacing.md },
  action: { flex: 1 },
  resting: { opacity: 0.65 },
  removal: { borderWidth: theme.border.width, borderColor: theme.colors.error },
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  cell: { width: '33.33%', aspectRatio: 1, alignItems: 'center', justifyContent: 'center' },
  check: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: responsiveSize(24),
    height: responsiveSize(24),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  empty: { minHeight: responsiveSize(160), alignItems: 'center', justifyContent: 'center' },
}));
