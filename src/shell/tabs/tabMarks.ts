import type { GlobalDestination } from '@/frame/tabs/destinations';

/** A mark on a grid of 24 by 24: lines with round ends, and areas that are filled once the tab is chosen. */
interface TabMark {
  areas: string;
  lines: string;
  /** Cut out of the filled areas. */
  holes?: string;
}

const circle = (x: number, y: number, radius: number): string =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`;
const column = (x: number, top: number): string =>
  `M${x} ${top + 1.2}a1.2 1.2 0 0 1 1.2-1.2h1.2a1.2 1.2 0 0 1 1.2 1.2V19a1.2 1.2 0 0 1-1.2 1.2h-1.2a1.2 1.2 0 0 1-1.2-1.2Z`;

export const tabMarks: Readonly<Record<GlobalDestination, TabMark>> = {
  // Three columns on the rise.
  markets: { areas: `${column(3.5, 12.6)}${column(10.2, 8.2)}${column(16.9, 3.8)}`, lines: '' },
  // One arrow up, one down.
  'up-down': {
    areas: '',
    lines: 'M7.6 19.4V4.8M3.8 8.6l3.8-3.8 3.8 3.8M16.4 4.6v14.6M12.6 15.4l3.8 3.8 3.8-3.8',
  },
  // A cup.
  sports: {
    areas: 'M7.2 3.8h9.6v5.6a4.8 4.8 0 0 1-9.6 0Z',
    lines: 'M7.2 5.6H4v1a3.4 3.4 0 0 0 3.4 3.4M16.8 5.6H20v1a3.4 3.4 0 0 1-3.4 3.4M12 14.4v3.2M8.4 20.2h7.2',
  },
  // Two people.
  feed: {
    areas: `${circle(9, 8, 3.4)}M3 19.6c0-3.3 2.7-5.4 6-5.4s6 2.1 6 5.4Z`,
    lines: 'M15.6 4.8a3.4 3.4 0 0 1 0 6.4M17.6 14.6c2.1.7 3.4 2.6 3.4 5',
  },
  // A wallet.
  portfolio: {
    areas:
      'M3.4 9.4a2.8 2.8 0 0 1 2.8-2.8h11.6a2.8 2.8 0 0 1 2.8 2.8v7.8a2.8 2.8 0 0 1-2.8 2.8H6.2a2.8 2.8 0 0 1-2.8-2.8Z',
    lines: 'M5.8 6.6l9.2-2.8a1.5 1.5 0 0 1 2 1.4v1.4',
    holes: circle(16.4, 13.3, 1.3),
  },
};

/** The two paths that draw a mark: its areas, then its lines. */
export function getTabMarkPaths(name: GlobalDestination, selected: boolean) {
  const { areas, lines, holes = '' } = tabMarks[name];
  return [
    {
      id: 'areas',
      d: selected ? areas + holes : areas,
      isFilled: selected,
      strokeWidth: selected && holes ? 0 : 1.7,
    },
    { id: 'lines', d: selected ? lines : lines + holes, isFilled: false, strokeWidth: selected ? 2.3 : 1.7 },
  ];
}
