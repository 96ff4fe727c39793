import { describe, expect, test } from 'vitest';
import type { LatLng, NavPath, Position } from '../../facilities/sites/floor-files.ts';
import { pointAt, type FloorsData } from '../../facilities/sites/floors-data.ts';
import { chooseCrossing, commonStairs, legOn, staircasesOf } from './floor-crossing.ts';
import { cheapest, toLatLng, toPoint } from './geometry.ts';
import { NO_ROUTE, Router, weightFn, type Route } from './router.ts';
import { at, line, networkOf, randomNumbers } from './test-networks.ts';
import { nearestNext, specialLabelOf } from './tour.ts';
import { _getInstructions, turnOf } from './turn-instructions.ts';

const waypointsAt = (points: Position[]) => points.map((point) => ({ latLng: toLatLng(point) }));
function routeOver(router: Router, ...points: Position[]): Route | undefined {
  let found: Route | undefined;
  router.route(waypointsAt(points), (error, routes) => {
    expect(error).toBe(routes ? null : NO_ROUTE);
    found = routes?.[0];
  });
  return found;
}

describe('the router', () => {
  test.for<[NavPath['properties'], number?, number?]>([
    [{ highway: 'motorway' }, 80, 80],
    [{ highway: 'motorway_link' }, 114.29, 114.29],
    [{ highway: 'residential', maxspeed: '' }, 13.33, 13.33],
    [{ maxspeed: 5 }, 72, 72],
    [{ highway: 'footway', maxspeed: '10', oneway: 'no' }, 36, 36],
    [{ highway: 'motorway', oneway: 'yes' }, 80],
    [{ highway: 'motorway', junction: 'roundabout' }, 80],
    [{ highway: 'footway' }],
    [{ highway: 'motorway', maxspeed: 'fast' }],
    [{ highway: 'motorway', maxspeed: -5 }],
  ])('weighs 100 m of %j', ([properties, ...seconds]) => {
    const { forward, backward } = weightFn(at(0, 0), at(0, 100), properties);
    expect([forward, backward].flatMap((one) => (one ? Number(one.toFixed(2)) : []))).toEqual(seconds);
  });

  test('refuses a network with a line without a speed, or with nothing to walk on', () => {
    for (const highway of [undefined, 'footway'])
      expect(() => new Router(networkOf(line([at(0, 0), at(0, 9)], { highway })))).toThrow();
  });

  const corner = networkOf(line([at(0, 0), at(0, 50), at(0, 100), at(25, 100)]), line([at(-9, 20), at(9, 20)]));

  test('snaps to vertices, and adds up the legs', () => {
    const route = routeOver(new Router(corner), at(-90, -90), at(1, 99), at(26, 101))!;
    expect(route.waypoints.map(toPoint)).toEqual([at(0, 0), at(0, 100), at(25, 100)]);
    expect(route.coordinates).toEqual([at(0, 0), at(0, 50), at(0, 100), at(0, 100), at(25, 100)].map(toLatLng));
    expect(route.summary).toEqual({ totalDistance: expect.closeTo(125), totalTime: expect.closeTo(100) });
    expect(routeOver(new Router(corner), at(0, 0), at(1, 1))).toMatchObject({
      coordinates: [toLatLng(at(0, 0))],
      summary: { totalDistance: 0, totalTime: 0 },
    });
  });

  test('joins lines only at shared vertices, and never snaps to the far end of a one-way line', () => {
    expect(routeOver(new Router(corner), at(0, 0), at(9, 20))).toBeUndefined();
    const oneWay = new Router(networkOf(line([at(0, 0), at(0, 9), at(0, 18)], { oneway: true })));
    expect(oneWay._points).toEqual([at(0, 0), at(0, 9)]);
    expect(routeOver(oneWay, at(0, 9), at(0, 0))).toBeUndefined();
  });

  test('puts an outdoor walk in front, outside the totals', () => {
    const start = toLatLng(at(0, -300));
    const router = new Router(corner, { mOutdoorWaypoints: [{ latLng: start }], mOutdoorCoordinates: [start] });
    const { summary, instructions } = routeOver(router, at(0, 0), at(0, 50))!;
    expect(summary.totalDistance).toBeCloseTo(50);
    expect(instructions.map(({ text, distance }) => [text, Math.round(distance)])).toEqual([
      ['Start from (0)', 0],
      ['Continue on path', 300],
      ['Waypoint (1) reached', 0],
      ['Continue on path', 50],
      ['Arrive at Destination (2)...', 0],
    ]);
  });

  test('draws the network from junction to junction', () => {
    expect(new Router(networkOf(corner.features[0]!))._pathFinder.compacted()).toEqual([
      [at(0, 0), at(25, 100)],
      [at(25, 100), at(0, 0)],
    ]);
  });

  test('finds what a plain search finds, on random networks with loops, parallel and one-way lines', () => {
    const KINDS = [{}, {}, {}, { oneway: 'yes' }, { highway: 'motorway_link' }, { maxspeed: 9 }, { highway: 'steps' }];
    const seen = { routes: 0, none: 0 };
    for (let seed = 1; seed <= 60; seed++) {
      const random = randomNumbers(seed);
      const points = Array.from({ length: 6 + random(24) }, (_, i) => at(i * 3, random(80)));
      const somePoints = () => Array.from({ length: 2 + random(4) }, () => points[random(points.length)]!);
      const lines = Array.from({ length: 4 + random(12) }, () => line(somePoints(), KINDS[random(KINDS.length)]));
      const edges = lines.flatMap(({ geometry: { coordinates }, properties }) =>
        coordinates.slice(1).flatMap((b, i) => {
          const a = coordinates[i]!;
          const { forward, backward } = weightFn(a, b, properties);
          return [[a, b, forward ?? Infinity] as const, [b, a, backward ?? Infinity] as const];
        }),
      );
      const router = new Router(networkOf(...lines));
      const start = router._points[random(router._points.length)]!;
      // Bellman and Ford: relax every edge as often as there are points.
      const least = new Map(points.map((point) => [point, point === start ? 0 : Infinity]));
      for (const _ of points)
        for (const [a, b, weight] of edges) least.set(b, Math.min(least.get(b)!, least.get(a)! + weight));

      for (const end of router._points) {
        const route = routeOver(router, start, end);
        seen[route ? 'routes' : 'none']++;
        expect(route?.summary.totalTime ?? Infinity, `seed ${seed}`).toBeCloseTo(least.get(end)!, 6);
        if (!route) continue;
        const path = route.coordinates.map(({ lng }) => points.find(([longitude]) => longitude === lng)!);
        const quickest = (from: Position, to: Position) =>
          Math.min(...edges.filter(([a, b]) => a === from && b === to).map((edge) => edge[2]));
        const walked = path.slice(1).reduce((sum, to, i) => sum + quickest(path[i]!, to), 0);
        expect([path[0], path.at(-1), walked], `seed ${seed}`).toEqual([
          start,
          end,
          expect.closeTo(least.get(end)!, 6),
        ]);
      }
    }
    expect(Math.min(seen.routes, seen.none)).toBeGreaterThan(20);
  });
});

describe('turn instructions', () => {
  test.for(
    Object.entries({
      Straight: [0, 18, 342, 359.9],
      SlightRight: [18.1, 44.9],
      Right: [45, 134.9],
      SharpRight: [135, 175],
      Roundabout: [175.1, 184.9],
      SharpLeft: [185, 224.9],
      Left: [225, 314.9],
      SlightLeft: [315, 341.9],
    }),
  )('%j', ([turn, angles]) => expect(angles.map(turnOf)).toEqual(angles.map(() => turn)));

  const [START, END] = ['0 Start from (0) 0', 'Arrive at Destination'];
  test.for<[string, Position[], Position[], string[]]>([
    ['one point', [at(0, 0)], [], [START, `0 ${END} (1)... 0`]],
    [
      'straight runs are one step, and a turn carries only its own segment',
      [at(0, 0), at(0, 5), at(1, 15), at(8, 15), at(11, 15), at(14, 15), at(14, 19)],
      [],
      [START, '0 Continue on path 15', '2 Turn Right 7', '3 Continue on path 6', '5 Turn Left 4', `6 ${END} (1)... 0`],
    ],
    [
      'the heading outlasts the joint of two legs',
      [at(0, 0), at(0, 5), at(0, 5), at(0, 0)],
      [at(0, 5)],
      [START, '0 Continue on path 5', '1 Waypoint (1) reached 0', '2 Turn Around 5', `3 ${END} (2)... 0`],
    ],
    [
      'a waypoint off the route hides those after it',
      [at(0, 0), at(0, 5), at(0, 9)],
      [at(1, 5), at(0, 5)],
      [START, '0 Continue on path 9', `2 ${END} (3)... 0`],
    ],
  ])('%s', ([, path, between, expected]) => {
    const steps = _getInstructions(path.map(toLatLng), waypointsAt([path[0]!, ...between, path.at(-1)!]));
    expect(steps.map(({ index, text, distance }) => `${index} ${text} ${Math.round(distance)}`)).toEqual(expected);
  });
});

describe('tours', () => {
  const east = (steps: number): LatLng => [0, steps / 1024];
  test.for<[number[], number | undefined, number[]]>([
    [[9, -3, 1, 20, 2, 7, 8], undefined, [1, 2, -3, 7, 8, 9, 20]],
    [[9, -3, 1, 20, 2, 6, 8], 5, [1, 2, 6, 8, 9]],
    [[2, -2], undefined, [2, -2]],
    // -2 is set aside before the 4, which is replaced only when the 1 is met.
    [[-2, 4, 1], undefined, [1, 4, -2]],
    [[], 5, []],
  ])('over %j, at most %s', ([pois, most, order]) =>
    expect(nearestNext(east(0), pois.map(east), most)).toEqual(order.map(east)),
  );

  test('a special type is offered by the second part of its name', () =>
    expect(['L70-Staircase', 'L1-First-aid', 'Baños'].map(specialLabelOf)).toEqual(['Staircase', 'First', 'Baños']));
});

describe('routes across floors', () => {
  const [A, B, C, FROM, TO] = [1, 5, 9, 4, 20].map((lng): LatLng => [1, lng]) as [
    LatLng,
    LatLng,
    LatLng,
    LatLng,
    LatLng,
  ];
  const stairs = { 0: [A, B], 1: [B, C], 2: [A, C], 3: [C], Annex: [[1, 1.000_000_001] as LatLng], Hall: [A, B] };
  const nearest = (from: LatLng, points: LatLng[]) => cheapest(points, (to) => Math.abs(to[1] - from[1])) ?? null;

  test('staircases are read from the building, and join only at the very same point', () => {
    const feature = (facilityType: string, point: LatLng) => ({
      geometry: pointAt(point),
      properties: { level: '1', facilityType },
    });
    const floorsData = [{ features: [feature('Staircase', A), feature('L70-Staircase', B)] }, { features: [] }];
    expect(staircasesOf({ floorsData } as unknown as FloorsData)).toEqual({ 1: [B] });
    expect(['Hall', 'Annex', 'Roof'].map((floor) => commonStairs(stairs, '0', floor))).toEqual([[A, B], [], []]);
  });

  test.for([
    ['Hall', { fromExit: B, toEntry: B }],
    ['3', { fromExit: B, toEntry: C, transferFloorId: '1' }],
    ['Annex', undefined],
  ] as const)('from floor 0 to %s', ([floor, crossing]) =>
    expect(chooseCrossing(stairs, ['0', FROM], floor, nearest)).toEqual(crossing),
  );

  test('each floor of the route has its leg, between its neighbours', () => {
    const ends = { fromFloorId: '0', fromLatLng: FROM, toFloorId: '3', toLatLng: TO };
    const legs = ['0', '1', '2', '3'].map((floor) =>
      legOn(floor, { ...ends, fromExit: B, toEntry: C, transferFloorId: '1' }),
    );
    expect(legs).toEqual([
      { from: FROM, to: B, next: '1' },
      { from: B, to: C, previous: '0', next: '3' },
      undefined,
      { from: C, to: TO, previous: '1' },
    ]);
    expect(legOn('0', ends)).toBeUndefined();
    expect(legOn('0', { ...ends, toFloorId: '0' })).toEqual({ from: FROM, to: TO });
  });
});
