import { facility } from '../../domain/facilities/sites/facility.ts';
import { isLatLng } from '../../domain/facilities/sites/floor-files.ts';
import { visitorHistory } from '../../domain/facilities/visitors/visitor-history.ts';
import type { HeatMapData } from '../../domain/maps/heat-map.ts';
import { publication } from '../engine/publisher/publication.ts';

/** The file is written with every visit, so it counts only the latest visitors. */
const VISITORS = 200;

/** How often each facility was visited, against the busiest one. That comes last: the map flies to it. */
export default publication('heat map', {
  from: [visitorHistory.path, facility.path],
  pages: ['MAPS'],
  async files({ records }, enterpriseId) {
    const own = { path: 'enterprise.enterprise_id', is: enterpriseId };
    const histories = await records.find(visitorHistory, own, { sort: 'updatedAt$-1', limit: VISITORS });
    const visits = Map.groupBy(
      histories.flatMap((one) => one.visitor_activities),
      (visit) => visit.facility.facility_id,
    );
    const visited = visits.size
      ? await records.find(facility, { all: [own, { path: '_id', is: [...visits.keys()] }] })
      : [];
    const most = Math.max(...visited.map(({ _id }) => visits.get(_id)!.length));
    const points = visited.flatMap(({ _id, address }) => {
      const point = address?.geo_coordinates;
      return isLatLng(point) ? { lat: point[0], lang: point[1], heatvalue: visits.get(_id)!.length / most } : [];
    });
    const data: HeatMapData = { facilities: points.toSorted((a, b) => a.heatvalue - b.heatvalue) };
    return { 'heatmap/heatmap.json': data };
  },
});
