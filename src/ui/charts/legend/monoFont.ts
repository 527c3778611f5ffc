import { Platform } from 'react-native';

export const MONO_FONT_FAMILY = Platform.select({ ios: 'Menlo', default: 'monospace' });
