import { type HostInstance, PixelRatio, Platform } from 'react-native';
import { captureRef } from 'react-native-view-shot';

/** The size of a picture is told in pixels on Android, and in points on an iPhone. */
const PIXELS_PER_UNIT = Platform.select({ ios: PixelRatio.get(), default: 1 });

/**
 * What a view shows, as a PNG picture `width` pixels wide, whatever the screen. The view needs `collapsable={false}`;
 * how its parents place and scale it doesn't matter.
 *
 * The picture is a data address and no file: a phone may put the file where the share dialog has no access to it.
 */
export async function captureView(view: HostInstance, width: number): Promise<string> {
  const proportion = await new Promise<number>((resolve) => {
    view.measure((_x, _y, viewWidth, viewHeight) => resolve(viewHeight / viewWidth));
  });
  if (!(proportion > 0)) throw new Error('Nothing to capture: the view has no size');
  return captureRef(view as never, {
    format: 'png',
    quality: 1,
    result: 'data-uri',
    width: width / PIXELS_PER_UNIT,
    height: Math.round(width * proportion) / PIXELS_PER_UNIT,
  });
}
