import { type Route, type Routes, type UrlSegment } from '@angular/router';

/** Lazy-loads an area for URLs that start with one of its prefixes. The area's own routes match the whole path. */
export const area = (paths: readonly string[], load: () => Promise<{ default: Routes }>): Route => ({
  matcher: (segments: UrlSegment[]) => {
    const address = `${segments.map((segment) => segment.path).join('/')}/`;
    return paths.some((path) => address.startsWith(`${path}/`)) ? { consumed: [] } : null;
  },
  loadChildren: () => load().then((module) => module.default),
});
