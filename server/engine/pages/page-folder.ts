import type { Areas } from '../areas.ts';

/** The name of the published folder that belongs to a page. */
export const pageFolder = (pageName: string, areas: Areas): string =>
  areas.all('page').find(({ page }) => page === pageName)?.folder ?? pageName.toLowerCase();
