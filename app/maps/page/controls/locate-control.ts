/*
 * Adds a button that switches the display of the visitor's own position on and off. While it is
 * on, a timer looks every five seconds for a position in storage and redraws it when it has
 * changed; nothing here asks the device itself. The timer's handle doubles as the on/off state,
 * and the one shared icon shows whether the control is idle, waiting or live. A hint can appear
 * beside the button, at most once per cool-off period.
 */
import dayjs from 'dayjs';
import L from 'leaflet';
import { byId, element } from '../dom.ts';
import { onMap } from '../kiosk-rotation.ts';
import { page } from '../page-state.ts';
import { forget, keys, label, locateEnabled, mapSettings, mark, store, stored, storedObject } from '../storage.ts';
import { cornerButton } from './corner-button.ts';

const POLL_MS = 5000;
const HINT_MS = 10_000;
const TIME_OF_DAY = 'HH:mm:ss';
const BLUE = '#136AEC';
const LOOKS = {
  idle: 'icon asset-icon-current-position current-position fas fa-location-crosshairs',
  waiting: 'fa fa-spinner fa-spin',
  live: 'fa fa-2x fa-dot-circle width42',
};

const icon = Object.assign(element('i', LOOKS.idle), { id: 'LocateBtn' });
const hint = () => byId('current-location-popup');

let timer: ReturnType<typeof setInterval> | undefined;
let drawn: { readonly position: string; readonly layer: L.Layer } | undefined;

function locateAlert(): void {
  icon.closest('.leaflet-bottom')!.append(hint());
  hint().firstElementChild!.textContent = label('locatehint');
  hint().hidden = false;
  // Stores the time of day from which the hint may show again: with a period of 30, a hint at
  // 10:00:00 stores 10:30:00.
  const next = dayjs().add(mapSettings.locate_cool_off_period ?? 0, 'minute');
  store(keys.LOCATE_TIMEOUT, JSON.stringify(next.format(TIME_OF_DAY)));
  setTimeout(() => (hint().hidden = true), HINT_MS);
}

/** Draws the position that the app has stored, when it has changed. */
function getLocation(): void {
  const found = storedObject<{ latitude: number; longitude: number; accuracy?: number }>(keys.GEO_LOCATION);
  if (!found) return;
  const [point, radius] = [onMap([found.latitude, found.longitude]), found.accuracy ?? 0];
  // Storage gives a new object at each reading, so the values are compared as text: point [1, 2]
  // with accuracy 5 becomes `1,2,5`. An unchanged position returns here and doesn't pull the map
  // back from where the visitor has moved it.
  const position = [...point, radius].join();
  if (position === drawn?.position) return;
  const look = { color: BLUE, weight: 2, interactive: false };
  const layer = L.layerGroup([
    L.circle(point, { ...look, radius, fillOpacity: 0.15, opacity: 0.5 }),
    L.circleMarker(point, { ...look, radius: 5, fillOpacity: 1, opacity: 0.9, className: 'own-position' }),
  ]);
  drawn?.layer.remove();
  drawn = { position, layer: layer.addTo(page.map) };
  icon.className = LOOKS.live;
  page.map.panTo(point);
}

/** Whoever is far away would have to look for the building. */
function showSite(): void {
  const { map, thisGeoArea, start, zoomfinal } = page;
  const plan = thisGeoArea.planBounds();
  // Nothing moves if part of the plan is in view or, without a plan, if the start is. With neither
  // plan nor start there is nowhere to go, so `start` is known to exist below.
  if (plan ? map.getBounds().intersects(plan) : !start || map.getBounds().contains(start)) return;
  if (plan) map.fitBounds(plan, { animate: false, padding: [8, 8] });
  else map.setView(start!, zoomfinal, { animate: false });
}

function clearLocate(): void {
  clearInterval(timer);
  drawn?.layer.remove();
  // Forgetting the drawn position matters as much as the timer: otherwise the same position would
  // count as unchanged at the next start, and not be drawn.
  timer = drawn = undefined;
  forget(keys.LOCATING);
  icon.className = LOOKS.idle;
}

function onLocateClick(): void {
  hint().hidden = true;
  if (timer) {
    clearLocate();
    return showSite();
  }
  icon.className = LOOKS.waiting;
  mark(keys.LOCATING);
  // The first look comes after five seconds, and the spinner turns until a position is drawn.
  // Rounds without the map screen's entry in storage are skipped, but the timer runs on.
  timer = setInterval(() => stored(keys.MAP_SCREEN) && getLocation(), POLL_MS);
}

export function addLocateControl(): void {
  if (!locateEnabled) return;
  cornerButton('bottomright', icon, label('locate'), onLocateClick).addTo(page.map);
  // Times written as `HH:mm:ss` sort as text in the order of the clock, so `09:30:00` comes before
  // `10:05:00` without parsing. The button has to be on the map first, as the hint is placed in
  // the corner that holds the icon.
  if ((storedObject<string>(keys.LOCATE_TIMEOUT) ?? '') <= dayjs().format(TIME_OF_DAY)) locateAlert();
}
