/** In each gesture's own settings: what its detector says is forgotten whenever those change. */
export function lettingPageScroll<Settings>(settings: Settings): Settings {
  return { ...settings, touchAction: 'pan-y' };
}
