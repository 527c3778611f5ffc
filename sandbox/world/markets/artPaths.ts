/** Where the pictures of events, teams and people are served; `services/art` draws them. */

export const motifArt = (motif: string, name: string) => `/art/${motif}/${encodeURIComponent(name)}.svg`;

export const letterArt = (shape: 'coin' | 'team' | 'person', letters: string, color = '#475569') =>
  `/art/${shape}/${encodeURIComponent(letters)}.svg?color=${encodeURIComponent(color)}`;
