import type { ShareCardModel } from '../cards/shareCard';

const LONGEST_NAME = 60;

/** A card with the same one keeps what its sender has chosen for it. */
export const getComposerIdentity = ({ kind, title, shareId, route, sportsGameId }: ShareCardModel): string =>
  JSON.stringify([kind, title, shareId, route, sportsGameId]);

/** What the card is called in the phone's dialog and among somebody's files: "nuvra-will-it-rain". */
export function nameCard({ kind, title, headline }: ShareCardModel): { title: string; filename: string } {
  const name = title || headline || 'Nuvra';
  const words = name
    .normalize('NFKD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .toLowerCase()
    .match(/[a-z0-9]+/g);
  const filename = ['nuvra', ...(words ?? [kind])].join('-');
  return { title: name, filename: filename.slice(0, LONGEST_NAME).replace(/-+$/, '') };
}
