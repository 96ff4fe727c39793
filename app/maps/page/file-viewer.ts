/*
 * Shows a facility's file in a popup on the map and hands its address to the page's player for
 * that kind of file. `viewfile` first hides and pauses the players, then either passes a map link
 * to the app through storage and an event, or resolves the path and shows the result. `filePopup`
 * holds the latest popup, so that the next file can replace it.
 */
import L from 'leaflet';
import { fileKindOf, instantInZone, isMapLink } from '../../../domain/maps/popup-rows.ts';
import { session } from '../../core/session/session.ts';
import { tellApp } from './app-window.ts';
import { element } from './dom.ts';
import { page } from './page-state.ts';
import { apiBase, request } from './requests.ts';
import { getAllUrlParams, keys, mark, store } from './storage.ts';

const FRAME = { width: 290, height: 215 };
const PLAYERS = { image: 'fileImageId', sound: 'fileAudioId', film: 'fileVideoId', other: 'fileOtherId' };

let filePopup: L.Popup | undefined;

async function addressOf(path: string): Promise<string> {
  if (/^https?:\/\//i.test(path)) return path;
  // Any other scheme ends up as a harmless path on our server.
  const onServer = apiBase() + path.replace(/^\/+/, '');
  // Only with api "local" is the path tried as given; a colon before the first slash, as in
  // `javascript:a.png`, rules that out too.
  if (getAllUrlParams().api !== 'local' || /^[^/]*:/.test(path)) return onServer;
  const asGiven = new URL(path, parent.document.baseURI).href;
  // A failed request counts like a missing file: the server's address is used.
  const reply = await request(asGiven, { method: 'HEAD' }).catch(() => undefined);
  return reply?.ok ? asGiven : onServer;
}

/** A frame in which no script runs. */
export function frameOf(address: string, title: string): HTMLIFrameElement {
  const frame = Object.assign(element('iframe', 'file-frame'), FRAME, { title, allowFullscreen: true });
  // Set before `src`, since sandbox rules take effect only when the frame next loads.
  frame.setAttribute('sandbox', 'allow-same-origin');
  frame.src = address;
  return frame;
}

/** Shows a visual of the facility whose popup is open. A map link is handed to the app. */
export async function viewfile(path: string, name: string): Promise<void> {
  for (const id of Object.values(PLAYERS)) {
    const player = document.getElementById(id);
    if (player) player.hidden = true;
    // Hiding a player doesn't stop its sound.
    if (player instanceof HTMLMediaElement) player.pause();
  }
  if (isMapLink(path)) {
    mark(keys.FLEET_LOCATE);
    store(keys.FLEET_360_IMAGE, path);
    mark(keys.PANORAMA);
    return tellApp('custom-event');
  }
  const address = await addressOf(path);
  const kind = fileKindOf(address);
  const player = kind === 'other' ? null : document.getElementById(PLAYERS[kind]);
  // A film's player gets the address but stays hidden.
  if (player) Object.assign(player, { src: address, hidden: kind === 'film' });

  filePopup?.remove();
  // `addTo` leaves the facility's popup open, which `openOn` would close.
  filePopup = L.popup({ minWidth: FRAME.width, className: 'file-popup' })
    .setLatLng(page.infopopup?.getLatLng() ?? page.assetLatLng ?? page.map.getCenter())
    .setContent(frameOf(address, name))
    .addTo(page.map);
  // Reads `filePopup` only when the facility's popup closes, so the file shown last goes with it.
  page.infopopup?.once('remove', () => filePopup?.remove());
  document.getElementById('filePopupId')?.removeAttribute('hidden');
}

/** An instant in the person's time zone and date format. */
export function loginUserDateConversion(instant: Parameters<typeof instantInZone>[0]): string {
  const zone = session.timeZone?.description ?? '';
  return instantInZone(instant, zone, session.dateFormat?.lookup_name ?? 'YYYY-MM-DD');
}
