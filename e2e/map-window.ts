import { MAP_SERVICES, type App, type WindowKind } from './app.ts';

const TILE = '<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"/>';
export const TILES = /tile\.openstreetmap\.org/;

/** Signs in, answers for the tile service, and opens a page. `map` is the map's frame, once a page has one. */
export async function openMapAs(app: App, account: string, kind: WindowKind, path = 'maps/maps/list') {
  const opened = await app.openAs(account, kind, 'aboutus');
  await opened.page.evaluate((key) => localStorage.setItem(key, 'true'), MAP_SERVICES);
  await opened.page.route(TILES, (route) => route.fulfill({ contentType: 'image/svg+xml', body: TILE }));
  await opened.page.goto(new URL(path, app.server.address).href);
  const map = opened.page.frameLocator('#iframeheight');
  return {
    ...opened,
    map,
    marker: (name: string) => map.locator(`.fa-icon[title="${name}"]`),
    shownFloor: () => map.locator('.function-buttons [aria-pressed=true]').innerText(),
  };
}
