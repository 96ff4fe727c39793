/*
 * Loads an enterprise's heat values and draws them as one layer on the map. A request notes the
 * current turn, and its reply counts only if no later call has raised it. The map then flies to
 * the last point, and the layer follows after a delay. The layer and its timer are shared, so at
 * most one of each is kept.
 */
import L from 'leaflet';
import { HeatLayer } from 'leaflet.heat';
import type { HeatMapData } from '../../../../domain/maps/heat-map.ts';
import { session } from '../../../core/session/session.ts';
import { showNotice } from '../dom.ts';
import { onMap } from '../kiosk-rotation.ts';
import { page } from '../page-state.ts';
import { bucket, readJson } from '../requests.ts';
import { heatMapEnabled, label } from '../storage.ts';

const ZOOM = 18;
const DELAY_MS = 1000;
const LOOK = {
  radius: 55,
  blur: 15,
  minOpacity: 0,
  maxZoom: ZOOM,
  gradient: { 0.4: 'lime', 0.75: 'yellow', 1: 'brown' },
};

let shown: L.Layer | undefined;
let pending: ReturnType<typeof setTimeout> | undefined;
/** Counts presses and removals, so that a late reply draws nothing. */
let turn = 0;

function remove(): void {
  clearTimeout(pending);
  shown?.remove();
  shown = undefined;
}

async function visitorHeatMapDemo(): Promise<void> {
  const own = turn;
  const url = `${bucket()}assets/enterprises/${session.selectedEnterpriseId}/heatmap/heatmap.json`;
  const data = await readJson<HeatMapData>(url);
  // If the heat map is asked for twice, the first request holds turn 1 while the counter is at 2,
  // so only the second one draws.
  if (own !== turn) return;
  if (!data?.facilities) return showNotice(label('noheatmap'));
  const points = data.facilities.map(({ lat, lang, heatvalue }) => L.latLng(...onMap([lat, lang]), heatvalue));
  if (!points.length) return;
  page.map.flyTo(points.at(-1)!, ZOOM, { duration: 0.1 });
  // Clears the former layer and a waiting timer before both variables are set again; otherwise
  // they would be lost and stay on the map.
  remove();
  pending = setTimeout(() => page.map.addLayer((shown = new HeatLayer(points, LOOK) as unknown as L.Layer)), DELAY_MS);
}

/** The file covers the whole enterprise, whichever floor is shown. */
export function visitorHeatMap(_floorId: number | undefined, isShown: boolean): void {
  turn++;
  if (!isShown) remove();
  else if (heatMapEnabled) void visitorHeatMapDemo();
}
