import { event } from '../../../domain/events/event.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { post } from '../../../domain/social/post.ts';
import { enterprise } from '../../../domain/tenants/enterprise.ts';

/** Records that are found from one place; each area that people look things up in adds its own. */
export interface SearchSource {
  readonly core: AnyCore;
  /** Only who may see the page finds its records. */
  readonly page: PageKind;
  readonly title: string;
  /** Where a record is shown, when it has a page. */
  readonly address?: (id: number) => string;
}

export const SEARCH_SOURCES: readonly SearchSource[] = [
  { core: event, page: 'EVENTS', title: 'COMMON_PAGE_TITLES.EVENTS' },
  { core: post, page: 'POST', title: 'COMMON_PAGE_TITLES.POSTS' },
  { core: enterprise, page: 'ENTERPRISES', title: 'COMMON_PAGE_TITLES.ENTERPRISES', address: (id) => `/enterprises/enterprises/${id}/view` },
];
