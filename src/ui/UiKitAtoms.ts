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
export * from './display/ProgressBar';
export * from './display/SkillLevelBadge';
export * from './display/Surface';
export { TokenImage, type TokenImageProps } from './display/TokenImage';
export * from './display/VerifiedBadge';
export { AmountCaret } from './inputs/AmountCaret';
export * from './inputs/AnimatedAmountDisplay';
export { AnimatedDigit, type AnimatedDigitProps } from './inputs/AnimatedDigit';
export * from './inputs/CurrencySelectorButton';
export { Input, type InputProps } from './inputs/Input';
export { OtpDigit, type OtpDigitProps } from './inputs/OtpDigit';
export { OtpInput, type OtpInputProps } from './inputs/OtpInput';
export * from './layout/BackgroundGradient';
export * from './motion/ContentSwap';
export { EaseView, type EaseViewProps } from './motion/EaseView';
export * from './motion/easePresets';
export * from './motion/MotionDetails';
export * from './motion/MotionPressable';
export * from './motion/motionTimings';
export * from './motion/motionTokens';
export { resolveMotionPressableFeedback } from './motion/pressFeedback';
export { useReducedMotionPreference } from './motion/reducedMotion';
export * from './motion/Shimmer';
export * from './text/Text';
