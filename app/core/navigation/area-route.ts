import type { Route, Routes, UrlSegment } from '@angular/router';

/** Loads an area with the first address that begins with one of its words. The area's own routes match the whole path. */
export const area = (words: readonly string[], load: () => Promise<{ default: Routes }>): Route => ({
  matcher: (segments: UrlSegment[]) => (words.includes(segments[0]?.path ?? '') ? { consumed: [] } : null),
  loadChildren: () => load().then((module) => module.default),
});
