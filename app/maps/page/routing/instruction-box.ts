import L from 'leaflet';
import type { Leg } from '../../../../domain/maps/routing/floor-crossing.ts';
import type { Coordinate } from '../../../../domain/maps/routing/geometry.ts';
import { byId, element, iconButton } from '../dom.ts';
import { page } from '../page-state.ts';
import { label, labelWith } from '../storage.ts';

interface Step {
  text: string;
  readonly coordinate: Coordinate;
  icon: string;
}

const DOT = { color: '#3364FF', radius: 6, weight: 1, fillOpacity: 1, interactive: false, className: 'step-dot' };

const instrData: Step[] = [];
let current: number | undefined;
let instrMarker: L.CircleMarker | undefined;
/** What "next" does at the last step, when the route goes on on another floor. */
let goOn: (() => unknown) | undefined;

const [sign, words] = [element('i'), element('strong')];
const floor = Object.assign(element('small'), { id: 'floor' });

export function connectInstructionBox(): void {
  byId('instruction').append(
    iconButton('chevron-left', label('previousstep'), () => instruction('previous')),
    element('span', 'sign', sign),
    Object.assign(element('span', 'lines', words, floor), { role: 'status' }),
    iconButton('chevron-right', label('nextstep'), () => instruction('next')),
  );
}

export function showInBox(text: string, icon: string): void {
  words.textContent = text;
  sign.className = icon;
  floor.textContent = page.thisGeoArea.floorToShow;
  byId('instruction').hidden = false;
}

/** Empties the steps, and takes the box and its dot away. */
export function clearInstructions(): void {
  instrData.length = 0;
  current = goOn = undefined;
  instrMarker?.remove();
  byId('instruction').hidden = true;
}

export function instructionData(
  text: string,
  distance: string,
  coordinate: Coordinate,
  icon: string,
  totaldistance: string,
  totaltime: string,
): void {
  instrData.push({ text: `${text} ${distance}`.trim(), coordinate, icon });
  Object.assign(page.thisGeoArea, { totaldistance, totaltime });
}

/** A leg of a route across floors has no start of its own, or ends at a staircase. */
export function joinSteps({ previous, next }: Leg, showFloor: (name: string) => unknown): void {
  if (previous !== undefined) instrData.shift();
  const last = instrData.at(-1);
  if (next === undefined || !last) return;
  Object.assign(last, { text: labelWith('takestairs', next), icon: 'fas fa-stairs' });
  goOn = () => showFloor(next);
}

export function instructionPopup(): void {
  const { text, icon, coordinate } = instrData[current!]!;
  showInBox(text, icon);
  // Above the waypoints' markers, which stand on the first and the last step.
  if (!page.map.getPane('step')) page.map.createPane('step').style.zIndex = '640';
  instrMarker = L.circleMarker(coordinate, { ...DOT, pane: 'step' }).addTo(page.map);
  page.map.panTo(coordinate);
}

export function instruction(action: 'previous' | 'next'): void {
  instrMarker?.remove();
  if (!instrData.length) return clearInstructions();
  const wanted = (current ?? -1) + (action === 'next' ? 1 : -1);
  if (wanted === instrData.length) goOn?.();
  if (!instrData[wanted]) return;
  current = wanted;
  instructionPopup();
}
