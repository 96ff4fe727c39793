import { pageIdOf } from '../../engine/pages/page-id.ts';
import type { Work } from '../../engine/work.ts';

/** The pages to which a screen's button can lead: those that more than administrators open, and without a record. */
export const targetPages = ({ server }: Work) =>
  server.areas
    .all('page')
    .filter(({ route, access }) => route && !route.includes(':') && (access.member ?? access.external ?? access.guest))
    .map(({ page, names, route }) => ({ id: pageIdOf(page), page, names, route: route! }));
