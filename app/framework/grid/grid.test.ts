/*
 * Pins down the grid's rules apart from its component: where a key leads among locked cells, how
 * cell texts are ordered, and when a typed value may no longer be stored. Everything runs on plain
 * values, without rendering.
 */
import { expect, it } from 'vitest';
import { cellAfter, compareCells, type Move } from './grid.ts';
import { refuseOvertaken } from './overtaken-cells.ts';

const open = [
  [true, false, true],
  [false, true, true],
  [true, true, true],
];

// Arrows stay in their row or column, while `next` runs down a column and on to the top of the
// following one: from 2:0 it passes the locked 0:1 and reaches 1:1.
it.each<[from: string, move: Move, to?: string]>([
  ['0:0', 'right', '0:2'],
  ['0:0', 'down', '2:0'],
  ['2:0', 'down', undefined],
  ['1:1', 'left', undefined],
  ['2:1', 'up', '1:1'],
  ['2:0', 'next', '1:1'],
  ['1:1', 'previous', '2:0'],
  ['2:2', 'next', undefined],
])('from %s, %s skips locked cells and reaches %s', (from, move, to) => {
  const [row, column] = from.split(':').map(Number) as [number, number];
  const cell = cellAfter({ row, column }, move, open);
  expect(cell && `${cell.row}:${cell.column}`).toBe(to);
});

it('sorts figures by size, with empty cells last in both directions', () => {
  const sorted = (direction: 1 | -1) => ['9', '', '54*', '.300', '-2'].sort((a, b) => compareCells(a, b, direction));
  expect(sorted(1)).toEqual(['-2', '.300', '9', '54*', '']);
  expect(sorted(-1)).toEqual(['54*', '9', '.300', '-2', '']);
  // The sample decides what the comma means: 1250 is above 900, but 1.25 is below it.
  expect(compareCells('1,250', '900', 1, '123,456.00')).toBeGreaterThan(0);
  expect(compareCells('1,250', '900', 1, '123.456,00')).toBeLessThan(0);
});

// Only typed cells count, so a changed `note` passes. Blank and 0 are equal, as are '2' and 2.
it.each([
  ['only read', { hours: '2' }, { hours: '', note: '' }, { hours: '', note: 'Late' }, true],
  ['filled with a zero', { hours: '2' }, {}, { hours: 0 }, true],
  ['given the same value', { hours: '2' }, { hours: '' }, { hours: 2 }, true],
  ['given another value', { hours: '2' }, { hours: '' }, { hours: 3 }, false],
  ['emptied', { hours: '2' }, { hours: '1' }, {}, false],
])('a cell that somebody else has %s', (_, typed, read, stored, passes) => {
  const rowsOf = (cells: object) => new Map([['kim', cells]]);
  const store = () => refuseOvertaken({ kim: typed }, rowsOf(read), rowsOf(stored), () => 'Kim');
  if (passes) expect(store).not.toThrow();
  else expect(store).toThrow('GRID.CHANGED_TO');
});
