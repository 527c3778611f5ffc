/** Only a browser's page has a language of its own. */
export function setPageLanguage(_language: string): void {}
