import * as v from 'valibot';
import { PositionsPage } from './positionRecords';

const whole = { size: 10, value: 6, currentPrice: 0.6, initialValue: 4, avgPrice: 0.4, pnl: 2 };

test('what a position is worth and has cost follows from whatever is told of it', () => {
  const told = [
    ['value', 'avgPrice'],
    ['value', 'initialValue'],
    ['currentPrice', 'avgPrice'],
    ['value', 'pnl'],
  ] as const;
  for (const names of told) {
    const record = { size: 10, ...Object.fromEntries(names.map((name) => [name, whole[name]])) };
    const { pnl: _, ...figures } = whole;
    expect(v.parse(PositionsPage, [record])[0]).toMatchObject(figures);
  }
  expect(v.parse(PositionsPage, [{ size: 10 }, { value: 6 }, 'odd'])).toEqual([
    { size: 10 },
    { value: 6 },
    {},
  ]);
});
