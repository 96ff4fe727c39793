/*
 * Starts a route to a chosen place and shows what comes of it. `routeTo` leaves the destination in
 * storage and sets the router going through its hooks; `navigation` does the same after noting
 * that a summary is awaited. Once the layer has totals, `getDirections` puts them in the bottom
 * sheet, with a button that slides the turn list out and in.
 */
import type { MapFeature } from '../../../../domain/maps/map-features.ts';
import { showBottomSheet } from '../bottom-sheet.ts';
import { controlOf } from '../controls/corner-button.ts';
import { button, byId, element } from '../dom.ts';
import { routing } from '../hooks.ts';
import { page } from '../page-state.ts';
import { forget, keys, label, store } from '../storage.ts';

export function routeTo(destination: object): void {
  routing.clearInstructions?.();
  store(keys.TO_ASSET, destination);
  forget(keys.FROM_ASSET);
  // The hook gets no argument, so the new destination must be stored, and the former start
  // forgotten, before this call.
  routing.navpath?.();
}

export function navigation(feature: MapFeature): void {
  page.awaitsSummary = true;
  routeTo(feature);
}

/** The floating icon shows only while the turn list has slid out: see popups.css. */
function instructions(): void {
  const list = document.querySelector('.indoor-route .leaflet-routing-alternatives-container');
  // Read before the class changes. Focus then moves to the control that takes over, the icon or
  // the list's first button, but only if it was on one of the two before.
  const hadFocus = document.activeElement?.closest('.indoor-route, #direction-icon');
  const isOut = list?.classList.toggle('slid-out');
  if (hadFocus) (isOut ? byId('direction-icon') : list?.querySelector('button'))?.focus({ preventScroll: true });
}

export function toggledirections(): void {
  if (!byId('direction-icon')) {
    const icon = button('card', instructions, element('i', 'fas fa-signs-post'));
    const named = { id: 'direction-icon', title: label('stepsandmore'), ariaLabel: label('stepsandmore') };
    controlOf('topright', Object.assign(icon, named)).addTo(page.map);
  }
  instructions();
}

/** The route's summary. Without a route the sheet keeps what it shows. */
export function getDirections(): void {
  const { totaltime, totaldistance } = page.thisGeoArea;
  if (!totaldistance) return;
  // Lowered only when there are totals, so a call that comes too early leaves the summary awaited.
  page.awaitsSummary = false;
  const totals = element('span', 'route-totals', element('strong', '', totaltime), ` (${totaldistance})`);
  const steps = button('action', toggledirections, element('i', 'fas fa-list-ol'), label('stepsandmore'));
  showBottomSheet([totals], Object.assign(steps, { id: 'stepsMoreBtn' }));
}
