/**
 * The kit's atoms in one place, as screens import them. Add a line for every new atom, in the order of its folder.
 */

export * from './badge/Badge';
export * from './brand/NuvraLogo';
export { AnimatedSwitch, AnimatedSwitchDefault, type AnimatedSwitchProps } from './controls/AnimatedSwitch';
export * from './controls/Button';
export * from './controls/glass/GlassIconButton';
export { GlassGroup, GlassSurface } from './controls/glass/GlassSurface';
export { NativeIcon, type NativeIconProps } from './controls/NativeIcon';
export * from './controls/segments/SegmentedControl';
export * from './display/AddressQrCard';
export * from './display/AssetBadge';
export { Card, type CardProps } from './display/Card';
export * from './display/CompactSection';
export * from './display/ConvertibleAssetRow';
export * from './display/DecayStatusIndicator';
export { type ExternalWallet, ExternalWalletSelector } from './display/ExternalWalletSelector';
export { Price, type PriceProps } from './display/Price';
export * from './display/ProgressBar';
export * from './display/SkillLevelBadge';
export * from './display/Surface';
export { TokenImage, type TokenImageProps } from './display/TokenImage';
export { type VenueOption, VenueSelector } from './display/VenueSelector';
export * from './display/VerifiedBadge';
export { CustomToast, type CustomToastProps } from './feedback/CustomToast';
export * from './feedback/Empty';
export { EmptyState, type EmptyStateAction, type EmptyStateProps } from './feedback/EmptyState';
export { ErrorBanner, type ErrorBannerProps } from './feedback/ErrorBanner';
export { EMPTY_STATE_PRESETS } from './feedback/emptyStatePresets';
export * from './feedback/showToast';
export { SwipeableRow, type SwipeableRowProps } from './gestures/SwipeableRow';
export { SwipeSlider, type SwipeSliderProps } from './gestures/SwipeSlider';
export { SwipeToConfirmButton, type SwipeToConfirmButtonProps } from './gestures/SwipeToConfirmButton';
export { AmountCaret } from './inputs/AmountCaret';
export * from './inputs/AnimatedAmountDisplay';
export { AnimatedDigit, type AnimatedDigitProps } from './inputs/AnimatedDigit';
export * from './inputs/CurrencySelectorButton';
export { Input, type InputProps } from './inputs/Input';
export { OtpDigit, type OtpDigitProps } from './inputs/OtpDigit';
export { OtpInput, type OtpInputProps } from './inputs/OtpInput';
export { isLightColor, pickContrastingText } from './keyboard/contrast';
export * from './keyboard/NumberKeyboard';
export * from './keyboard/NumberKeyboardProvider';
export { NumberKeyboardSheet, SmartNumericKeyboardSheet } from './keyboard/NumberKeyboardSheet';
export {
  type SwipeActionConfig,
  SwipeActionSlider,
  type SwipeActionSliderProps,
} from './keyboard/SwipeActionSlider';
export { useDebounce } from './keyboard/useDebounce';
export * from './layout/BackgroundGradient';
export { MenuView } from './menu/MenuView';
export type { MenuAction, MenuHandle, MenuPressEvent } from './menu/menuActions';
export { NativeMenu, type NativeMenuProps } from './menu/NativeMenu';
export * from './motion/ContentSwap';
export { EaseView, type EaseViewProps } from './motion/EaseView';
export * from './motion/easePresets';
export * from './motion/MotionDetails';
export * from './motion/MotionPressable';
export * from './motion/motionTimings';
export * from './motion/motionTokens';
export { resolveMotionPressableFeedback } from './motion/pressLevels';
export { useReducedMotionPreference } from './motion/reducedMotion';
export * from './motion/Shimmer';
export { FilterPill, type FilterPillProps } from './sheets/FilterPill';
export { type HeaderIconAction, HeaderIconActions } from './sheets/HeaderIconActions';
export { PagerTabIndicator, PagerTabLabel } from './sheets/PagerTabs';
export { type SectionTabItem, SectionTabs, type SectionTabsProps } from './sheets/SectionTabs';
export { SheetHeader, type SheetHeaderProps } from './sheets/SheetHeader';
export * from './text/Text';
