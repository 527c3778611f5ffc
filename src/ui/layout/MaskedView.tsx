/** Draws its children only where `maskElement` is opaque. It takes no size from them: give it one. */
export { MaskedView, type MaskedViewProps } from '@expo/ui/community/masked-view';
