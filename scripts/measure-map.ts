/*
 * Times a change of floor on a crowded map in a real browser. The building's data is fetched from
 * the server, its ordinary rooms are copied until there are enough markers on a floor, and the
 * result is put into localStorage before the map page is opened. The clock then runs inside the
 * map's frame, so that messages between this process and the browser are not counted.
 */
import { chromium } from 'playwright-core';
import { pointAt, type FloorsData } from '../domain/facilities/sites/floors-data.ts';
import { latLngOf } from '../domain/maps/map-features.ts';
import { mapKeys as keys } from '../domain/maps/map-keys.ts';
import { signIn } from '../e2e/sign-in.ts';
import { CHROMIUM_ARGS, findChromium } from './find-chromium.ts';

export const MARKERS = 500;
const TURNS = 12;
const PER_ROW = 25;
/** In degrees: about two metres, so that all markers are in view at once. */
const APART = 0.000_018;

const crowded = (building: FloorsData): FloorsData => ({
  ...building,
  floorsData: building.floorsData.map((floor) => {
    const [latitude, longitude] = latLngOf(floor);
    const rooms = floor.features.filter(({ is_special }) => !is_special);
    // Rooms are reused in turn, so ids are made anew: floor 2 gets 1000 to 1499 and floor 3 gets
    // 1500 to 1999. Marker 30 stands in row 1, column 5, which is 7 steps north and 7 steps west
    // of the floor's own point.
    const features = Array.from({ length: MARKERS }, (_, i) => ({
      ...rooms[i % rooms.length]!,
      facilityId: floor._id * MARKERS + i,
      geometry: pointAt([latitude + (8 - Math.floor(i / PER_ROW)) * APART, longitude + ((i % PER_ROW) - 12) * APART]),
    }));
    return { ...floor, features };
  }),
});

/** From the click on a floor's button to the painted frame with all its markers: the median, in milliseconds. */
export async function measureFloorChange(address: string): Promise<number> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: CHROMIUM_ARGS });
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(new URL('login', address).href);
    await signIn(page, 'ridge.member');
    const building = await (await fetch(new URL('assets/enterprises/1/facilities/MAIN/en.json', address))).json();
    await page.evaluate((entries) => Object.assign(localStorage, entries), {
      [keys.LC_SINGLE_FLEET]: JSON.stringify(crowded(building as FloorsData)),
      [keys.F_CURRENT_FLOOR_NAME]: 'Ground floor',
      [keys.MAP_URL]: `?ut=locate&pn=home&fp=true&api=local&sr=${keys.LC_SINGLE_FLEET}&cfn=${keys.F_CURRENT_FLOOR_NAME}`,
    });
    await page.goto(new URL('maps/maps/list', address).href);
    const map = page.frameLocator('#iframeheight');
    await map
      .locator('.fa-icon')
      .nth(MARKERS - 1)
      .waitFor({ state: 'attached' });
    const times: number[] = [];
    for (let turn = 1; turn <= TURNS; turn++) {
      // The turns alternate between the first two buttons, since a click that changed nothing
      // would leave the loop below waiting.
      const button = map.locator('.function-buttons a').nth(turn % 2);
      const time = button.evaluate(async (link: HTMLElement, count) => {
        const [before, start] = [document.querySelector('.fa-icon')!, performance.now()];
        link.click();
        // The old floor has as many icons as the new one, so the count alone would be met at once.
        // An old icon must also have left the page.
        do await new Promise(requestAnimationFrame);
        while (before.isConnected || document.querySelectorAll('.fa-icon').length < count);
        // Frame callbacks run before the painting of their frame, and this timer lets that happen
        // first.
        await new Promise((painted) => setTimeout(painted));
        return performance.now() - start;
      }, MARKERS);
      times.push(await time);
    }
    return times.sort((a, b) => a - b)[TURNS / 2]!;
  } finally {
    await browser.close();
  }
}
