/*
 * Builds the routing panel and route lines that the map's routers share, on top of Leaflet Routing
 * Machine. The caller's look supplies the router, title, colours and numbering, and is turned into
 * the options of the library's control. When routes arrive, the control calls back into the
 * formatter, the itinerary builder and the summary template to fill the panel. The unit system is
 * fixed when the module loads, while the language is read from the document at each formatting.
 */
import L from 'leaflet';
import RoutingControl from 'leaflet-routing-machine/src/control.js';
import type { LatLng } from '../../../../domain/facilities/sites/floor-files.ts';
import type { Waypoint } from '../../../../domain/maps/routing/geometry.ts';
import type { Route, Router } from '../../../../domain/maps/routing/router.ts';
import type { RouteInstruction, StepKind } from '../../../../domain/maps/routing/turn-instructions.ts';
import { element, iconButton } from '../dom.ts';
import { label, labelWith, mapSettings } from '../storage.ts';

const ICONS: Readonly<Record<StepKind, string>> = {
  Head: 'fas fa-circle-dot',
  Straight: 'fas fa-arrow-up',
  SlightRight: 'fas fa-arrow-up slight',
  Right: 'fas fa-arrow-turn-up turn',
  SharpRight: 'fas fa-arrow-up sharp',
  Roundabout: 'fas fa-arrow-rotate-left',
  SharpLeft: 'fas fa-arrow-up sharp left',
  Left: 'fas fa-arrow-turn-up turn left',
  SlightLeft: 'fas fa-arrow-up slight left',
  WaypointReached: 'fas fa-location-dot',
  DestinationReached: 'fas fa-flag-checkered',
};

const measure = (value: number, unit: string, maximumFractionDigits = 0) =>
  value.toLocaleString(document.documentElement.lang, { style: 'unit', unit, maximumFractionDigits });

const [FOOT, MILE] = [0.3048, 1609.344];
/**
 * Without a unit in the settings the distances are metric.
 */
const isImperial = ['FEET', 'MILES'].includes(mapSettings.distance_unit?.lookup_name ?? '');

/** The enterprise's unit chooses the system; short ways are in its small unit, long ones in its large one. */
function formatDistance(metres: number): string {
  // For example, 640 metres stay in metres and 1240 become 1.2 kilometres. In the imperial system
  // the limit is 1000 feet, or 304.8 metres: 300 metres give 984 feet, and 400 give 0.2 miles.
  if (!isImperial) return metres < 1000 ? measure(metres, 'meter') : measure(metres / 1000, 'kilometer', 1);
  return metres < 1000 * FOOT ? measure(metres / FOOT, 'foot') : measure(metres / MILE, 'mile', 1);
}

/** The control's own rounds to 5 metres and 30 seconds, which is too coarse indoors. */
export const formatter = {
  formatDistance,
  formatTime(seconds: number): string {
    // The limits lie at one and a half of the next unit, so a rounded value never falls below 1:
    // 89 seconds stay seconds, while 90 become 2 minutes and 5400 become 1.5 hours.
    if (seconds < 90) return measure(seconds, 'second');
    return seconds < 5400 ? measure(seconds / 60, 'minute') : measure(seconds / 3600, 'hour', 1);
  },
  // The instruction's type picks the label, and the first run of digits in its text fills the
  // label's placeholder. A text without digits fills it with nothing.
  formatInstruction: ({ type, text }: RouteInstruction): string => labelWith(type, /\d+/.exec(text)?.[0] ?? ''),
  getIconName: ({ type }: RouteInstruction): string => ICONS[type],
};

const itineraryBuilder = {
  // It scrolls, so the keyboard must reach it.
  createContainer: () => Object.assign(element('div', 'turns'), { tabIndex: 0 }),
  createStepsContainer: () => element('ol'),
  createStep(text: string, distance: string, icon: string, steps: HTMLElement): HTMLElement {
    // Compared as formatted text, so a step of 0.3 metres, which reads the same as zero, gets no
    // distance either.
    const length = distance !== formatter.formatDistance(0) && element('small', '', distance);
    return steps.appendChild(element('li', '', element('i', icon), element('span', '', text), length));
  },
};

/**
 * One entry is one stroke along the whole path. They are drawn in order, so a later stroke lies
 * over an earlier one.
 */
export type Strokes = readonly [color: string, opacity: number, weight: number, dashArray?: string][];

/** Lines take no clicks, so that the menu of the floor below them still opens. */
const lineOf = (strokes: Strokes, className: string) => ({
  styles: strokes.map(([color, opacity, weight, dashArray]) => {
    return { color, opacity, weight, dashArray, className, interactive: false };
  }),
  extendToWaypoints: false,
});

interface RouteLook {
  readonly className: string;
  readonly router: Pick<Router, 'route'>;
  readonly title: string;
  /**
   * The number on the first marker; with 1, the waypoints at indexes 0 and 1 show 1 and 2.
   */
  readonly firstNumber: number;
  readonly dragIntervalMs: number;
  readonly line: Strokes;
  readonly alternative?: Strokes;
  readonly fitsMap: boolean;
  /** The arrow beside the title; without it, the arrow folds the list of turns. */
  readonly onArrow?: () => void;
}

export interface RouteControl extends L.Control {
  /** Routes at once when no waypoint is missing. */
  setWaypoints(waypoints: readonly (LatLng | undefined)[]): this;
  on(name: 'routesfound', listener: (event: { waypoints: Waypoint[]; routes: Route[] }) => void): this;
  on(name: 'routingerror', listener: () => void): this;
}

function summaryOf({ title }: RouteLook, { name, summary }: Route): string {
  const { totalDistance, totalTime } = summary;
  const totals =
    `${label('distance') || 'Distance'}: ${formatter.formatDistance(totalDistance)}, ` +
    `${label('duration') || 'Time'}: ${formatter.formatTime(totalTime)}`;
  const lines = element('span', 'lines', element('h2', '', `${title} ${name}`), element('small', '', totals));
  // The template hands over markup, not elements, so a listener put on this button would be lost.
  // The click is caught on the panel instead.
  return element('header', '', lines, iconButton('angles-right', label('hidesteps'))).outerHTML;
}

/** A route on the map: its line, its numbered markers, which can be dragged, and its list of turns. */
export function addRouteControl(map: L.Map, look: RouteLook): RouteControl {
  const { className } = look;
  const numbered = (i: number, { latLng }: Waypoint) => {
    const html = String(i + look.firstNumber);
    const icon = L.divIcon({ className: `waypoint ${className}`, html, iconSize: [24, 24] });
    return L.marker(latLng, { icon, draggable: true, keyboard: false, zIndexOffset: 500 });
  };
  // While a marker is dragged, the router is asked again at the given interval and not just at the
  // drop, so a slow router can have several requests open at once.
  const options = {
    router: look.router,
    formatter,
    itineraryBuilder,
    containerClassName: className,
    summaryTemplate: (route: Route) => summaryOf(look, route),
    collapsible: false,
    createMarker: numbered,
    addWaypoints: false,
    fitSelectedRoutes: look.fitsMap && 'smart',
    showAlternatives: true,
    routeWhileDragging: true,
    routeDragInterval: look.dragIntervalMs,
    lineOptions: lineOf(look.line, className),
    altLineOptions: look.alternative && lineOf(look.alternative, 'alternative'),
    defaultErrorHandler: undefined,
  };
  const control = (new RoutingControl(options) as RouteControl).addTo(map);
  const panel = control.getContainer()!;
  panel.classList.remove('leaflet-bar');
  // Scrolling the list of turns must not zoom the map beneath it.
  L.DomEvent.disableScrollPropagation(panel);
  const onArrow = look.onArrow ?? (() => panel.classList.toggle('folded'));
  // While capturing, since the control stops the clicks on a route's summary.
  panel.addEventListener('click', ({ target }) => (target as Element).closest('header button') && onArrow(), true);
  return control;
}
