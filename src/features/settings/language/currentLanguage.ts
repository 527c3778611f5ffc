import { type LanguageCode, supportedLanguages } from '@/ui/language';

/** The entry for the language that the app speaks, which may name a region that the entry doesn't. */
export function findCurrentLanguage(language: string): LanguageCode {
  const spoken = language.toLowerCase();
  return supportedLanguages.find(({ code }) => spoken.startsWith(code.toLowerCase()))?.code ?? 'en';
}
