/** Screen readers choose their voice by the page's language. Korean lines break between words, as Latin ones do. */
export function setPageLanguage(language: string): void {
  const { documentElement: page } = document;
  page.lang = language;
  page.style.wordBreak = language === 'ko' ? 'keep-all' : '';
}
