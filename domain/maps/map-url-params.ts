type Value = string | true;
export type ParsedParams = Record<string, Value | Value[]>;

/** What the app asks of the map page. Names and values are lower case. */
export interface MapUrlParams {
  /** The use of the page: "locate". */
  readonly ut?: string;
  /** The screen that opened the map. */
  readonly pn?: string;
  /** "true": the building has floor plans. */
  readonly fp?: string;
  /** The storage keys that hold the building and the name of the floor to show. */
  readonly sr?: string;
  readonly cfn?: string;
  /** The located facility, and its floor. */
  readonly cfid?: string;
  readonly cfleetid?: string;
  readonly cufloorid?: string;
  /** The building's name. */
  readonly cbn?: string;
  /** "local": the map works from the stored building alone. */
  readonly api?: string;
  readonly eid?: string;
  readonly cstdate?: string;
  readonly ceddate?: string;
  /** The address of the GeoJSON to show when `fp` is absent. */
  readonly cu?: string;
}

/** Nothing is percent-decoded. A repeated name collects its values in a list. */
export function parseUrlParams(url: string): MapUrlParams & ParsedParams {
  const params: ParsedParams = Object.create(null);
  const query = url.split('?')[1]?.split('#')[0];
  for (const piece of query ? query.split('&') : []) {
    const [written = '', text] = piece.split('=');
    const index = /\[(\d+)\]/.exec(written)?.[1];
    const name = written.replace(/\[\d*\]/, '').toLowerCase();
    const [known, value] = [params[name], text?.toLowerCase() ?? true];
    if (!known) params[name] = value;
    else {
      const list = (params[name] = Array.isArray(known) ? known : [known]);
      list[index === undefined ? list.length : Number(index)] = value;
    }
  }
  return params as MapUrlParams & ParsedParams;
}

export const isTour = ({ pn }: MapUrlParams): boolean => pn === 'cartaddedassets' || pn === 'predefinedaddedassets';

/** The facility that the map was opened for; NaN without one. */
export const locatedIdOf = ({ cfleetid }: MapUrlParams): number => Number.parseInt(cfleetid ?? '', 10);

export const buildingNameOf = ({ cbn }: MapUrlParams): string => cbn?.replaceAll('%20', ' ') ?? 'building';

/** The request for a floor's facilities with their reservations; without a floor, for that of the located facility. */
export function floorRequestOf({ cfleetid, cstdate, ceddate }: MapUrlParams, floorId?: number): string {
  const dates = cstdate && ceddate ? `/${cstdate}/${ceddate}` : '';
  const tail = floorId ? `${floorId}${dates || '&map_locate=true'}` : `${cfleetid}&map_locate=true${dates}`;
  return `api/v1/facilities?type=list&facility_id=${tail}`;
}
