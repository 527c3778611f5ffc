import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, TextInput, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { goBack } from '../../goBack';
import { runGuarded } from '../../navigationGuard';
import { ActionButton } from './ActionButton';
import { BackButton } from './BackButton';
import { HeaderTitle } from './HeaderTitle';
import { HEADER_CONTROL_SIZE, headerStyleSheet as styles } from './headerStyleSheet';
import {
  HEADER_VARIANTS,
  type HeaderAction,
  type HeaderConfig,
  type HeaderSearchProps,
  type HeaderVariant,
} from './headerVariants';

interface HeaderSectionProps extends Omit<HeaderConfig, 'title'> {
  /** The preset to start from. What is given beside it wins. */
  headerVariant?: HeaderVariant;
  title?: ReactNode;
  subtitle?: string;
  testID?: string;
}

/** A header row: the way back, actions on both sides, and a title or a search field between them. */
export function HeaderSection({ headerVariant, subtitle, testID, ...own }: HeaderSectionProps) {
  const preset = headerVariant ? HEADER_VARIANTS[headerVariant] : {};
  const {
    variant = preset.variant,
    title = preset.title,
    showBackButton = preset.showBackButton,
    centerContent = preset.centerContent,
    isSearchEnabled = preset.isSearchEnabled,
    onBackPress = preset.onBackPress ?? leave,
    leftActions = preset.leftActions ?? [],
    rightActions = preset.rightActions ?? [],
  } = own;

  // A title stands in the middle of the screen only if both sides are as wide as the wider one.
  const [widths, setWidths] = useState({ left: HEADER_CONTROL_SIZE, right: 0 });
  const measure = (side: 'left' | 'right') => (event: LayoutChangeEvent) => {
    const { width } = event.nativeEvent.layout;
    setWidths((known) => ({ ...known, [side]: width }));
  };
  const isBalanced = centerContent && !isSearchEnabled;
  const balance = isBalanced && { minWidth: Math.max(widths.left, widths.right) };
  return (
    <View style={[styles.row, variant === 'compact' && styles.compact]} testID={testID}>
      {(isBalanced || showBackButton || leftActions.length > 0) && (
        <View style={[styles.side, balance]}>
          <View style={styles.side} onLayout={measure('left')}>
            {showBackButton && <BackButton onPress={onBackPress} />}
            {leftActions.map(drawAction)}
          </View>
        </View>
      )}
      <View style={styles.middle}>
        {isSearchEnabled ? (
          <SearchField {...preset.searchProps} {...own.searchProps} />
        ) : (
          <HeaderTitle title={title} subtitle={subtitle} centerContent={centerContent} />
        )}
      </View>
      {(isBalanced || rightActions.length > 0) && (
        <View style={[styles.side, styles.right, balance]}>
          <View style={styles.side} onLayout={measure('right')}>
            {rightActions.map(drawAction)}
          </View>
        </View>
      )}
    </View>
  );
}

const leave = () => runGuarded(700, goBack);
const drawAction = (action: HeaderAction) => <ActionButton key={action.id} action={action} />;

function SearchField(field: HeaderSearchProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.search}>
      <NativeIcon name="search-outline" size={sizes.iconSm} color={colors.secondaryText} />
      <TextInput
        {...field}
        accessibilityLabel={field.placeholder}
        placeholderTextColor={colors.tertiaryText}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        style={styles.searchInput}
        testID="header.search"
      />
    </View>
  );
}

const withPreset = (headerVariant: HeaderVariant) => (props: HeaderSectionProps) => (
  <HeaderSection headerVariant={headerVariant} {...props} />
);

export const SwapHeader = withPreset('swap');
export const ExploreHeader = withPreset('explore');
export const PortfolioHeader = withPreset('portfolio');
export const TokenHeader = withPreset('token');
export const DefaultHeader = withPreset('default');
export const SettingsHeader = withPreset('settings');
export const SearchHeader = withPreset('search');
export const ModalHeader = withPreset('modal');
