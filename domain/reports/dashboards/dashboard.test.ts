/*
 * Tests how moved widgets are merged into a layout that somebody else may have changed meanwhile,
 * with widgets of one cell on a single device type.
 */
import { expect, test } from 'vitest';
import { areOvertaken, type DashboardDeviceWidgets, withMoved, withRoom } from './dashboard.ts';

/** By widget. */
type Places = Record<number, [x: number, y: number]>;

const layout = (places: Places): DashboardDeviceWidgets[] => [
  {
    device_type: { lookup_id: 1, lookup_name: 'WEB' },
    widgets: Object.entries(places).map(([id, [x, y]]) => ({
      widget_id: Number(id),
      widget_name: id,
      widget_enabled: true,
      x,
      y,
      cols: 1,
      rows: 1,
    })),
  },
];

test.each<[string, Places, boolean]>([
  ['somebody has moved another widget', { 1: [0, 0], 2: [5, 5] }, false],
  ['somebody has put the same widget elsewhere', { 1: [3, 3], 2: [1, 0] }, true],
  ['somebody has put it at the same place', { 1: [0, 4], 2: [1, 0] }, false],
  ['somebody has taken it away', { 2: [1, 0] }, false],
])('a widget is moved, and %s', (_, stored, isTold) => {
  // Widget 1 was read at 0, 0 and goes to 0, 4. Only a stored place that differs from both is a
  // conflict.
  const moved = layout({ 1: [0, 4] });
  expect(areOvertaken(moved, layout({ 1: [0, 0], 2: [1, 0] }), layout(stored))).toBe(isTold);
  // A widget that is gone from the stored layout is not brought back by moving it.
  const joined: Places = 1 in stored ? { ...stored, 1: [0, 4] } : stored;
  expect(withMoved(layout(stored), moved)).toEqual(layout(joined));
});

test.each<[string, Places, Places]>([
  ['takes the next free place below', { 1: [0, 0], 2: [0, 0], 3: [0, 1] }, { 1: [0, 0], 2: [0, 2], 3: [0, 1] }],
  [
    'changes places with one that was moved, too',
    { 1: [5, 5], 2: [0, 0], 3: [0, 1] },
    { 1: [5, 5], 2: [0, 0], 3: [0, 1] },
  ],
])('a widget that was moved onto another %s', (_, moved, expected) => {
  // Widget 2 lands on widget 1, which stands still. Row 1 belongs to widget 3, so row 2 is the
  // first free one.
  expect(withRoom(layout(moved), layout({ 1: [0, 0], 2: [5, 5], 3: [0, 1] }))).toEqual(layout(expected));
});
