import { type Route, type Routes, UrlSegment } from '@angular/router';

/** Lazy-loads an area for URLs that start with one of its prefixes. The area's own routes match the whole path. */
export const area = (paths: readonly string[], load: () => Promise<{ default: Routes }>): Route => ({
  matcher: (segments: UrlSegment[]) => {
    const address = `${segments.map((segment) => segment.path).join('/')}/`;
    return paths.some((path) => address.startsWith(`${path}/`)) ? { consumed: [] } : null;
  },
  loadChildren: () => load().then((module) => module.default),
});

/** Whether an area of these routes takes the address. It is not loaded for that. */
export function hasArea(routes: Routes, address: string): boolean {
  const segments = address.split('/').flatMap((path) => (path ? new UrlSegment(path, {}) : []));
  return routes.some(
    (route) => route.matcher?.(segments, undefined as never, route) || hasArea(route.children ?? [], address),
  );
}
