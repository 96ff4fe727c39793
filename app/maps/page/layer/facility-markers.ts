import L from 'leaflet';
import { STATUS_COLOURS, type MapFeature, type MapProperties } from '../../../../domain/maps/map-features.ts';
import { element, glyph } from '../dom.ts';
import { getAllUrlParams, isMarked, keys, langcode, stateColours, stored } from '../storage.ts';

export type FacilityMarker = Omit<L.Marker, 'feature'> & L.Marker & { feature: MapFeature; properties: MapProperties };

/** The records' signal colours are drawn as the enterprise has set, or in shades on which a white icon can be read. */
const SHADES: Readonly<Record<string, string>> = {
  [STATUS_COLOURS.FREE]: stateColours?.available || '#178a4c',
  [STATUS_COLOURS.RESERVED]: stateColours?.reserved || '#d9730d',
  [STATUS_COLOURS.CHECKED_IN]: stateColours?.checkedIn || '#d32f2f',
  blue: '#2563eb',
};
/** Anything but a colour, such as the address of an image, gives none. */
export const shownColour = (colour = ''): string => SHADES[colour] ?? (CSS.supports('color', colour) ? colour : '');

export const nameOf = ({ name, properties }: MapFeature): string => name?.[langcode] || (properties.facilityName ?? '');

/** A hidden marker stays in its cluster. */
export const isVisible = (marker: L.Marker): boolean => marker.options.opacity === 1;
export function setVisible(marker: L.Marker, isShown: boolean): void {
  if (isVisible(marker) !== isShown) marker.setOpacity(Number(isShown));
}

export function createIcon(iconName: string, iconColor: string, pin?: boolean): L.DivIcon {
  const shape = pin ? 'asset-icon-marker-full bgcolor' : iconName ? 'asset-icon-marker-full' : 'no-glyph';
  const html = element('span', shape);
  html.style.color = shownColour(iconColor);
  if (iconName) html.appendChild(glyph(iconName)).classList.add('white-icon');
  const height = pin ? 30 : 20;
  return L.divIcon({ className: 'fa-icon', html, iconSize: [20, height], iconAnchor: [10, height] });
}

function iconOf({ iconName, FacilityTypeBackgroundColor: colour = '', pin }: MapProperties): L.DivIcon {
  if (iconName) return createIcon(iconName, colour, pin);
  if (getAllUrlParams().fp !== 'true') return createIcon('dot-maper', colour, pin);
  return pin ? createIcon('asset-icon-marker-full bgcolor', 'red', pin) : createIcon('', '');
}

/** Leaflet's 3D transform gives each marker a compositor layer of its own, which hundreds of them can't afford. */
class FlatMarker extends L.Marker {
  update(): this {
    (L.Marker.prototype as FlatMarker).update.call(this);
    const style = this.getElement()?.style;
    if (style) style.transform = style.transform.replace(/3d\((.+),[^,]+\)/, '($1)');
    return this;
  }
}

/** A feature without a colour gets no marker. */
export function pointToLayer(feature: MapFeature, at: L.LatLngExpression): FacilityMarker | undefined {
  const { properties } = feature;
  if (!properties?.FacilityTypeBackgroundColor) return undefined;
  const marker = new FlatMarker(at, { icon: iconOf(properties), title: nameOf(feature), riseOnHover: true });
  return Object.assign(marker, { feature, properties: { ...properties } });
}

export const createMarkerCluster = (colour: string, anchor: L.PointTuple, zoom?: number): L.MarkerClusterGroup =>
  L.markerClusterGroup({
    disableClusteringAtZoom: zoom,
    removeOutsideVisibleBounds: true,
    showCoverageOnHover: false,
    // Its animations fade markers in, also those that are meant to stay hidden.
    animate: false,
    iconCreateFunction(cluster) {
      const count = isMarked(keys.GROUP_LOC_LENGTH) ? stored(keys.GROUP_LOCATE_LENGTH) : cluster.getChildCount();
      const html = element('span', '', String(count ?? ''));
      html.style.background = shownColour(colour);
      return L.divIcon({ className: 'cluster-icon', html, iconSize: [30, 30], iconAnchor: anchor });
    },
  });
