/** The background colour to judge a theme by. */
export const activeBackground = (background: string): string => background;
