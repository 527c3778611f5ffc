export type IconAnimation = 'fade' | 'rotate' | 'scale' | 'bounce';

/**
 * The look of a switch's icon while the switch changes. `shown` runs from 0 (the other icon's state) to 1 (its own);
 * `bounce` is the extra size while the thumb is on its way. Icons on the track turn and grow fully, icons in the
 * thumb only a little.
 */
export function switchIconStyle(
  place: 'track' | 'thumb',
  animation: IconAnimation,
  shown: number,
  bounce: number,
) {
  'worklet';
  const isTrack = place === 'track';
  const grown = isTrack ? shown : 0.5 + 0.5 * shown;
  if (animation === 'rotate') {
    return { opacity: shown, transform: [{ rotate: `${shown * (isTrack ? 360 : 90)}deg` }] };
  }
  if (animation === 'scale') return { opacity: shown, transform: [{ scale: grown }] };
  if (animation === 'bounce') {
    return { opacity: shown, transform: [{ scale: isTrack ? shown * bounce : bounce }] };
  }
  return { opacity: shown };
}
