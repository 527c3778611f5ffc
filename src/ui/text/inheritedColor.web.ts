/** The colour of a text that takes the enclosing text's. */
export const INHERITED_COLOR: string | undefined = 'inherit';
