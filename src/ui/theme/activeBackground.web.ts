import { UnistylesRuntime } from 'react-native-unistyles';

/** The background colour to judge a theme by: stylesheets only know its CSS variable here, so look behind it. */
export function activeBackground(background: string): string {
  return background.startsWith('var(') ? UnistylesRuntime.getTheme().colors.background : background;
}
