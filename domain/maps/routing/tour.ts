import type { LatLng } from '../../facilities/sites/floor-files.ts';
import { coordinateOf, metresBetween } from './geometry.ts';

/** The stops of a tour, at most `most`: each time the nearest of those left, in a straight line. */
export function nearestNext(start: LatLng, pois: readonly LatLng[], most = Infinity): LatLng[] {
  const stops: LatLng[] = [];
  let open = pois;
  while (open.length && stops.length < most) {
    const here = coordinateOf(stops.at(-1) ?? start);
    const distanceTo = (poi: LatLng) => metresBetween(here, coordinateOf(poi));
    // The order in which they are set aside decides later ties.
    const setAside: LatLng[] = [];
    let nearest = open[0]!;
    for (const poi of open.slice(1)) {
      const isNearer = distanceTo(poi) < distanceTo(nearest);
      setAside.push(isNearer ? nearest : poi);
      if (isNearer) nearest = poi;
    }
    stops.push(nearest);
    open = setAside;
  }
  return stops;
}

/** "L70-Staircase" is offered as "Staircase". */
export const specialLabelOf = (type: string): string => type.split('-')[1] ?? type;
