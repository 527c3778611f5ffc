/** Whether a link is another service's answer: it has no path, only a query with the word that the link began with. */
export const isAuthReturn = (link: string): boolean => /^[a-z][a-z0-9+.-]*:\/\/\/?\?(.*&)?state=/i.test(link);
