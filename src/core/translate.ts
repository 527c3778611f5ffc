/** `t` of `@/ui/language`. Screens hand it to the rules that write texts; without it they are English. */
export type Translate = (key: string, english: string, values?: Record<string, string | number>) => string;

export const inEnglish: Translate = (_, english, values = {}) =>
  english.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name] ?? ''));

let spoken: Translate = inEnglish;

/** The core does not know the person's language: the shell hands over its `t`. */
export function provideTranslate(translate: Translate): void {
  spoken = translate;
}

/** For texts that the core makes by itself, such as those of toasts and errors. Not for texts that the code compares. */
export const translate: Translate = (...text) => spoken(...text);
