import type { SportEntry } from '@/core/sports/data/sportsViews';
import type { Translate } from '@/ui/language';
import { getSortedSports, getSportsDiscoveryShortcuts } from '../../catalog/competitions';
import type { SportView } from '../../catalog/SportSelector';

/** Not a view of its own: leads to the browser of all sports and leagues. */
export const MORE_SPORTS = 'more';

/** What the selector offers. Before the backend has named its sports, the ones that it usually has. */
export function getSportViews(sports: readonly SportEntry[] | undefined, t: Translate): SportView[] {
  const known = sports ?? getSortedSports([]).map(({ id, name }) => ({ id, name, leagues: [] }));
  return [
    { id: 'all', name: t('sports.discovery.all', 'All') },
    ...getSportsDiscoveryShortcuts(known).map(({ id, name }) => ({ id: String(id), name })),
    { id: 'esports', name: t('sports.discovery.esports', 'Esports') },
    { id: MORE_SPORTS, name: t('sports.discovery.more', 'More') },
  ];
}
