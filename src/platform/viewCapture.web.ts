import type { HostInstance } from 'react-native';

/**
 * What an element shows, as a PNG picture `width` pixels wide, whatever the screen. It is drawn anew from a copy of the
 * page that holds nothing else, so its parents neither scale nor cut it.
 */
export async function captureView(view: HostInstance, width: number): Promise<string> {
  const element = view as unknown as HTMLElement;
  const { default: drawElement } = await import('html2canvas-pro');
  const isBeside = (other: Element) =>
    document.body.contains(other) && !other.contains(element) && !element.contains(other);
  const canvas = await drawElement(element, {
    // Its own width: what the screen shows may be scaled.
    scale: width / element.offsetWidth,
    backgroundColor: null,
    useCORS: true,
    logging: false,
    ignoreElements: isBeside,
    onclone: (page, copy) => page.body.replaceChildren(copy),
  });
  const picture = canvas.toDataURL('image/png');
  if (!picture.startsWith('data:image/png')) throw new Error('The browser drew no picture');
  return picture;
}
