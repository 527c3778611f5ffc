import type { Href } from 'expo-router';
import { goBack } from '@/frame/goBack';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

export const leaveGame = (): void => goBack(GLOBAL_DESTINATION_ROUTES.sports as Href);
