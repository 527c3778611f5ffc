/** The colour of a text that takes the enclosing text's: the phone has no word for it, only none of its own. */
export const INHERITED_COLOR: string | undefined = undefined;
