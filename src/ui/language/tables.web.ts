import type { Tables } from './supportedLanguages';

const texts = <Table>(file: { default: Table }) => file.default;

/** The start waits for a table as it does for the typefaces. */
export const tables: Tables = {
  en: () => import('@assets/translations/en.json').then(texts),
  es: () => import('@assets/translations/es.json').then(texts),
  id: () => import('@assets/translations/id.json').then(texts),
  fr: () => import('@assets/translations/fr.json').then(texts),
  it: () => import('@assets/translations/it.json').then(texts),
  'pt-BR': () => import('@assets/translations/pt-BR.json').then(texts),
  tr: () => import('@assets/translations/tr.json').then(texts),
  ko: () => import('@assets/translations/ko.json').then(texts),
  'zh-Hans': () => import('@assets/translations/zh-Hans.json').then(texts),
  'yue-Hant': () => import('@assets/translations/yue-Hant.json').then(texts),
};
