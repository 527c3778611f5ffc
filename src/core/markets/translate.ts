/** `t` of `@/ui/language`. Screens hand it to the rules that write texts; without it they are English. */
export type Translate = (key: string, english: string, values?: Record<string, string>) => string;

export const inEnglish: Translate = (_, english, values = {}) =>
  english.replace(/\{\{(\w+)\}\}/g, (_, name: string) => values[name] ?? '');
