/*
 * Compares the current path with the last one kept in a ref, and reports a change as a template
 * together with the template before it.
 */
import { usePathname, useSegments } from 'expo-router';
import { useEffect, useRef } from 'react';
import { ANALYTICS_EVENTS } from '../events';
import { track } from '../track';
import { getFeatureForPath, normalizeRoutePath, routeTemplate } from './routes';

/** Records every change of screen, by its template only. Mount it once, inside the navigation tree. */
export function useScreenAnalytics(): void {
  const path = usePathname();
  const template = routeTemplate(useSegments());
  const last = useRef<{ path: string; route: string } | null>(null);

  useEffect(() => {
    // Compares real paths, since two markets share the template "/market/:id" yet are two views.
    if (path === last.current?.path) return;
    const route = normalizeRoutePath(template);
    void track(ANALYTICS_EVENTS.SCREEN_VIEWED, {
      route,
      feature: getFeatureForPath(route),
      previous_route: last.current?.route ?? null,
    });
    last.current = { path, route };
  }, [path, template]);
}
