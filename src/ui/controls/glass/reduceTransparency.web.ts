const query = () => window.matchMedia('(prefers-reduced-transparency: reduce)');

/** The system's reduce-transparency setting, as the browser passes it on. Calls back with each change. */
export const reduceTransparency = {
  read: async (): Promise<boolean> => query().matches,
  subscribe(listener: (isReduced: boolean) => void): () => void {
    const media = query();
    const onChange = (event: MediaQueryListEvent) => listener(event.matches);
    media.addEventListener('change', onChange);
    return () => media.removeEventListener('change', onChange);
  },
};
