/*
 * Checks the route table without a browser, by walking it much as the router does. `opens` follows
 * one address down through the routes and loads areas on the way, while `addressesIn` goes the
 * other way and lists the addresses of the routes at the ends of the tree. `unreachable` combines
 * them with the table and returns the addresses for which no page was found.
 */
import { join } from 'node:path';
import { type Route, type Routes, UrlSegment, UrlSegmentGroup } from '@angular/router';
import { expect, test } from 'vitest';
import { loadAreas } from '../server/engine/areas.ts';
import { routes } from './routes.ts';

const stepsOf = (path: string) => path.split('/').filter(Boolean);
/**
 * Children may be given directly or loaded; a route with neither has an empty list and counts as
 * an end.
 */
const childrenOf = async (route: Route) => route.children ?? (((await route.loadChildren?.()) ?? []) as Routes);

/** Whether the router finds a page other than the "missing page" one. Areas load only for the prefixes that they name. */
async function opens(list: Routes, steps: readonly string[]): Promise<boolean> {
  const segments = steps.map((step) => new UrlSegment(step, {}));
  for (const route of list) {
    // A matcher sees all the steps that are left, and a refusal skips the route before its
    // children are loaded.
    if (route.matcher && !route.matcher(segments, new UrlSegmentGroup(segments, {}), route)) continue;
    const own = stepsOf(route.path ?? '');
    // A step with a colon fits any value, so `reports/:id` fits `reports/12`. `**` is compared as
    // plain text, so the catch-all does not make an unknown address look found; it fits only an
    // address that spells out `**`, as the one listed by `addressesIn` does.
    if (own.length > steps.length || own.some((step, i) => !step.startsWith(':') && step !== steps[i])) continue;
    const children = await childrenOf(route);
    // A page whose outlet may stay empty.
    if (route.path && route.loadComponent && own.length === steps.length) return true;
    // Children get the steps that remain after the route's own: with path `a`, the address `a/b/c`
    // leaves `b/c`. A dead end goes on to the next route, because several areas may share a
    // prefix. A route without children must use up every step.
    if (children.length ? await opens(children, steps.slice(own.length)) : own.length === steps.length) return true;
  }
  return false;
}

async function addressesIn(list: Routes, base = ''): Promise<string[]> {
  const found = list.map(async (route) => {
    const address = route.path ? `${base}/${route.path}` : base;
    const children = await childrenOf(route);
    // A route with children is not listed itself, and one without a path passes its parent's
    // address on unchanged.
    return children.length ? addressesIn(children, address) : [address];
  });
  return (await Promise.all(found)).flat();
}

async function unreachable(addresses: readonly string[]) {
  const reached = await Promise.all(addresses.map((address) => opens(routes, stepsOf(address))));
  return addresses.filter((_, i) => !reached[i]);
}

test("the app has a page at every address that the server's pages name", async () => {
  const pages = (await loadAreas(join(import.meta.dirname, '../server'), [])).all('page');
  expect(await unreachable(pages.flatMap(({ route, search }) => [route ?? [], search?.view ?? []].flat()))).toEqual([]);
});

test('every route of an area begins with a prefix that loads the area', async () => {
  expect(await unreachable(await addressesIn(routes))).toEqual([]);
  // Proves that the check can fail: if `opens` accepted everything, the expectation above would
  // pass without meaning anything.
  expect(await unreachable(['/no/such/page'])).toHaveLength(1);
});
