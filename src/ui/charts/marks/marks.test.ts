import type { ReferenceLine } from '../chartData';
import { FONT, PLOT } from '../plot.fixture';
import { markerAt, placeMarkers } from './markers';
import { bandRect, placeTags, referenceLineAt, referenceLineKeys } from './referenceLines';

it('clusters close markers, drops those outside the window, and finds the nearest to a press', () => {
  const markers = [52, 50, 90, 140].map((time) => ({ id: `at ${time}`, time, value: 50 }));
  const placed = placeMarkers(markers, PLOT, 20);
  expect(placed.map(({ marker, count }) => [marker.id, count])).toEqual([
    ['at 50', 2],
    ['at 90', 1],
  ]);
  expect(placeMarkers(markers, PLOT, 0)).toHaveLength(3);
  expect([260, 210].map((x) => markerAt(placed, x, 100, 22)?.marker.id)).toEqual(['at 90', undefined]);
});

describe('reference lines', () => {
  const tagsOf = (lines: ReferenceLine[], groups = true) => placeTags(lines, PLOT, String, FONT, groups);

  it('cut a band to the plot, whichever way round it is given', () => {
    expect(bandRect({ valueFrom: 150, valueTo: 75 }, PLOT)).toEqual({ x: 0, y: 0, width: 300, height: 50 });
    expect(bandRect({ from: 90 }, PLOT)).toEqual({ x: 270, y: 0, width: 30, height: 200 });
  });

  it('keep the tag of a far level at the edge, and leave a custom one to the caller', () => {
    const customTag = { width: 40, onlyOffAxis: true };
    expect(
      tagsOf([
        { value: 500, label: 'Goal', showValue: true },
        { value: -5, label: 'Out', customTag },
        { value: 50, label: 'In', customTag },
      ]),
    ).toMatchObject([
      { text: 'Goal 500', y: 0, offAxis: -1, isDrawn: true },
      { offAxis: 1, isDrawn: false },
      { y: 91, offAxis: 0, isDrawn: true },
    ]);
  });

  it('set tags side by side, and take a press by tag or by level', () => {
    const lines = [50, 51].map((value) => ({ value, label: 'Buy' }));
    expect(tagsOf(lines).map(({ x }) => x)).toEqual([4, 38]);
    expect(tagsOf(lines, false).map(({ x }) => x)).toEqual([4, 4]);
    const pressed = (x: number, y: number) => referenceLineAt(lines, tagsOf(lines), PLOT, x, y);
    expect([pressed(45, 104), pressed(200, 104), pressed(200, 150)]).toEqual([1, 0, -1]);
    expect(new Set(referenceLineKeys(lines)).size).toBe(2);

    // What starts at the right has no room to go on.
    const atRight = { value: 50, label: 'Goal', badge: { position: 'right' } } as const;
    const [goal, news] = tagsOf([atRight, { from: 80, valueTo: 51, label: 'News' }]);
    expect(news?.x).toBeLessThan(goal?.x ?? 0);
  });
});
