import { toLatLng } from '../domain/maps/routing/geometry.ts';
import { Router } from '../domain/maps/routing/router.ts';
import { at, line, networkOf, randomNumbers } from '../domain/maps/routing/test-networks.ts';

const [COLUMNS, ROWS] = [100, 50];
export const NODES = COLUMNS * ROWS;

/** Routes from corner to corner of an uneven grid, in which every node is a junction: the whole of it is searched. */
export function gridRouter(): () => Promise<void> {
  const random = randomNumbers(1);
  const rows = Array.from({ length: ROWS }, (_, y) =>
    Array.from({ length: COLUMNS }, (_, x) => at(x * 5 + random(3), y * 5 + random(3))),
  );
  const columns = rows[0]!.map((_, x) => rows.map((row) => row[x]!));
  const router = new Router(networkOf(...[...rows, ...columns].map((points) => line(points))));
  const corners = [rows[0]![0]!, rows.at(-1)!.at(-1)!].map((point) => ({ latLng: toLatLng(point) }));
  return () => new Promise((done, fail) => router.route(corners, (error) => (error ? fail(error) : done())));
}
