import type { Tables } from './supportedLanguages';

/** The texts of each language by key. A table is read when it is first asked for: most people need one. */
export const tables: Tables = {
  en: () => require('@assets/translations/en.json'),
  es: () => require('@assets/translations/es.json'),
  id: () => require('@assets/translations/id.json'),
  fr: () => require('@assets/translations/fr.json'),
  it: () => require('@assets/translations/it.json'),
  'pt-BR': () => require('@assets/translations/pt-BR.json'),
  tr: () => require('@assets/translations/tr.json'),
  ko: () => require('@assets/translations/ko.json'),
  'zh-Hans': () => require('@assets/translations/zh-Hans.json'),
  'yue-Hant': () => require('@assets/translations/yue-Hant.json'),
};
