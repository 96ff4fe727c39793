import { session } from '../../core/session/session.ts';
import { keys, stored } from './storage.ts';

export const apiBase = (): string => stored(keys.API_END_POINT) ?? '/';
/** With offline sync the stored bucket is "/", the device's copy, which only the app can read. */
export const bucket = (): string =>
  [stored(keys.S3BUCKET_URL), session.filesUrl].find((base) => base && base !== '/') ?? apiBase();

const absolute = (url: string) => new URL(url, location.href).href;

/** The session's token goes to our own server only. Rejects when there is no reply. */
export function request(url: string, init: Omit<RequestInit, 'headers'> = {}): Promise<Response> {
  const token = absolute(url).startsWith(absolute(apiBase())) && session.token;
  return fetch(url, { ...init, headers: token ? { token } : {} });
}

/** Nothing when it can't be read. */
export const readJson = <Content>(url: string): Promise<Content | undefined> =>
  request(url)
    .then((reply) => (reply.ok ? (reply.json() as Promise<Content>) : undefined))
    .catch(() => undefined);

/** A tile or route service, as the environment script names it. */
export interface MapService {
  readonly url?: string;
  readonly key?: string;
  /** The credit that the service asks for. */
  readonly credit?: string;
}
interface MapServices extends Partial<Record<'OSM' | 'Mapbox' | 'Bing' | 'routes' | 'video', MapService>> {
  readonly attribution?: { readonly icon?: string; readonly name: string; readonly url: string };
}
export const services: MapServices = (globalThis as { __env?: { map?: MapServices } }).__env?.map ?? {};
