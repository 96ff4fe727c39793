/*
 * Builds the three background layers the map can switch between, each as a layer group that starts
 * out empty. When a group first comes onto the map, it checks its service's settings, makes the
 * tile layer and puts it inside itself. Missing settings, a failed request and a tile that won't
 * load all end in the same notice, which is shown once for the three layers together.
 */
import L from 'leaflet';
import { element, glyph, showNotice } from './dom.ts';
import { services, type MapService } from './requests.ts';
import { label } from './storage.ts';

export type BaseLayers = Readonly<Record<'Mapbox' | 'OSM' | 'Bing', L.Layer>>;

/** Beyond this zoom the services have no tiles, and the last ones are enlarged. */
const LAST_TILES = 19;

let hasWarned = false;
function warn(): void {
  if (!hasWarned) showNotice(label('notiles'));
  hasWarned = true;
}

function attributionOf({ credit }: MapService): string {
  const own = services.attribution;
  const link = own && element('a', '', own.icon && glyph(own.icon), own.name);
  if (link) Object.assign(link, { href: own.url, target: '_blank', rel: 'noopener' });
  return element('span', '', link, link && credit && ' | ', credit).innerHTML;
}

/** The aerial service names a tile by one digit per zoom level. */
const quadkeyOf = ({ x, y, z }: L.Coords) =>
  Array.from({ length: z }, (_, level) => ((x >> (z - level - 1)) & 1) + 2 * ((y >> (z - level - 1)) & 1)).join('');

interface ImageryMetadata {
  resourceSets: { resources: { imageUrl: string; imageUrlSubdomains: string[] }[] }[];
}

/**
 * Leaflet calls a function that stands in the options under a placeholder's name, so quadkeyOf
 * runs for each tile. At zoom 2, x = 1 and y = 2 give "21": the high bits 0 and 1 make 2, the low
 * bits 1 and 0 make 1. Leaflet picks a host from the subdomains for {s}, hence the renaming.
 */
async function aerialTiles({ url, key }: MapService, options: L.TileLayerOptions): Promise<L.TileLayer> {
  const reply = await fetch(`${url}REST/v1/Imagery/Metadata/AerialWithLabels?uriScheme=https&key=${key}`);
  const { imageUrl, imageUrlSubdomains } = ((await reply.json()) as ImageryMetadata).resourceSets[0]!.resources[0]!;
  const placeholders = { quadkey: quadkeyOf, culture: 'en-US', subdomains: imageUrlSubdomains };
  return L.tileLayer(imageUrl.replace('{subdomain}', '{s}'), { ...options, ...placeholders });
}

/** A layer asks its service only once it is on the map, and says so when there is no answer. */
export function initBaseMapLayers(maxZoom: number, opacity: number): BaseLayers {
  const layerOf = (
    service: MapService = {},
    needsKey: boolean,
    tilesOf: (service: MapService, options: L.TileLayerOptions) => L.TileLayer | Promise<L.TileLayer>,
  ) => {
    const group = L.layerGroup();
    const options = { maxZoom, maxNativeZoom: LAST_TILES, opacity, zIndex: -1, updateWhenIdle: true };
    async function load(): Promise<void> {
      if (!service.url || (needsKey && !service.key)) return warn();
      const tiles = await tilesOf(service, { ...options, attribution: attributionOf(service) });
      group.addLayer(tiles.on('tileerror', warn));
    }
    // With an opacity of 0 the group stays empty and nothing is requested. The listener runs once,
    // so putting the layer back doesn't add a second set of tiles.
    return opacity ? group.once('add', () => void load().catch(warn)) : group;
  };
  const streets = { className: 'street-tiles' };
  return {
    Mapbox: layerOf(services.Mapbox, true, ({ url, key }, options) =>
      L.tileLayer(`${url}v4/mapbox.streets/{z}/{x}/{y}.png?access_token=${key}`, { ...options, ...streets }),
    ),
    OSM: layerOf(services.OSM, false, ({ url }, options) =>
      L.tileLayer(`${url}{z}/{x}/{y}.png`, { ...options, ...streets }),
    ),
    Bing: layerOf(services.Bing, true, aerialTiles),
  };
}
