/** Above this, what stands side by side no longer fits on a narrow phone and goes below each other. */
export const LARGEST_FONT_SCALE_IN_A_ROW = 1.3;
