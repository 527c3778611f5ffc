/** The languages of the interface, in the order of the picker. Their labels are the same in every language. */
export const supportedLanguages = [
  { code: 'en', label: 'English', flag: '🇺🇸' },
  { code: 'es', label: 'Spanish', flag: '🇪🇸' },
  { code: 'id', label: 'Indonesian', flag: '🇮🇩' },
  { code: 'fr', label: 'French', flag: '🇫🇷' },
  { code: 'it', label: 'Italian', flag: '🇮🇹' },
  { code: 'pt-BR', label: 'Portuguese (Brazil)', flag: '🇧🇷' },
  { code: 'tr', label: 'Turkish', flag: '🇹🇷' },
  { code: 'ko', label: 'Korean', flag: '🇰🇷' },
  { code: 'zh-Hans', label: 'Simplified Chinese (简体中文)', flag: '🇨🇳' },
  { code: 'yue-Hant', label: 'Cantonese (繁體中文)', flag: '🇭🇰' },
] as const;

export type LanguageCode = (typeof supportedLanguages)[number]['code'];

/** Other names under which devices report the Chinese languages. */
const aliases: Record<LanguageCode & ('zh-Hans' | 'yue-Hant'), readonly string[]> = {
  'zh-Hans': [
    ...['cmn', 'cmn-cn', 'cmn-hans', 'cmn-hans-cn'],
    ...['zh', 'zh-cn', 'zh-hans', 'zh-hans-cn', 'zh-hans-sg', 'zh-sg'],
  ],
  'yue-Hant': [
    ...['yue', 'yue-hant', 'yue-hant-hk', 'yue-hk'],
    ...['zh-hant-hk', 'zh-hant-mo', 'zh-hk', 'zh-mo'],
  ],
};

/** The supported language that a code stands for, if any. */
export function normalizeLanguage(code: string | null | undefined): LanguageCode | undefined {
  if (!code) return undefined;
  const exact = supportedLanguages.find((language) => language.code === code);
  if (exact) return exact.code;
  const plain = code.toLowerCase().replaceAll('_', '-');
  if (aliases['zh-Hans'].includes(plain)) return 'zh-Hans';
  if (aliases['yue-Hant'].includes(plain)) return 'yue-Hant';
  return undefined;
}

/** The language to start in: the person's choice, else the device's, else English. */
export function resolveSupportedLanguage({
  storedLanguage,
  localeLanguageTag,
  localeLanguageCode,
}: {
  storedLanguage?: string | null;
  localeLanguageTag?: string | null;
  localeLanguageCode?: string | null;
}): LanguageCode {
  return (
    normalizeLanguage(storedLanguage) ??
    normalizeLanguage(localeLanguageTag) ??
    normalizeLanguage(localeLanguageCode) ??
    'en'
  );
}

type Table = Record<string, string>;

/** The texts of each language by key: at once where they are part of the app, else when they are fetched. */
export type Tables = Record<LanguageCode, () => Table | Promise<Table>>;
