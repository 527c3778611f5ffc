import type { Href } from 'expo-router';
import { goBack } from '@/frame/goBack';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

/** Goes back, or to the sports tab when nothing is behind the page. */
export const leaveSportsPage = (): void => goBack(GLOBAL_DESTINATION_ROUTES.sports as Href);
