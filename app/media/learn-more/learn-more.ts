import { inject } from '@angular/core';
import { type CustomScreenContent, customScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { StaticContentService } from '../../core/configuration/static-content-service.ts';
import { session } from '../../core/session/session.ts';
import { fixed, text } from '../../framework/columns/column.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { linkCell } from '../../framework/table/link-cell.ts';

export const readingEnterprise = (): number => session.contentEnterpriseId ?? 0;

const addressOf = ({ _id }: CustomScreenContent) => `contentpages/${_id}/contentpages-view`;

async function getAllRecords(): Promise<CustomScreenContent[]> {
  const pages = await inject(StaticContentService).getContentPagesList<CustomScreenContent[]>(readingEnterprise());
  return pages.filter(({ content_page_type }) => content_page_type?.lookup_name === 'LEARN_MORE');
}

/** The published content pages of the learn-more type. They come in the reader's language. */
export const learnMore = kind<CustomScreenContent>(customScreenContent, {
  page: 'LEARNMORE',
  title: 'COMMON_PAGE_TITLES.LEARNMORE',
  base: '/learnmore/learnmore/list',
  logAs: 'LearnMoreListComponent',
  fields: {},
  actions: { VIEW: { right: true, go: (page) => `/${addressOf(page)}` } },
  list: {
    columns: [
      { ...fixed(text('enterprise.short_name', 'Enterprise')), class: 'w-100' },
      fixed(text('content_pagename', 'Content page name')),
      { ...fixed(text('dependencysubmenus', '')), class: 'w-65' },
    ],
    cells: {
      'enterprise.short_name': enterpriseLink,
      content_pagename: (page) => ({
        text: page.content_page_display_name,
        markup: linkCell(page.content_page_display_name, `content_page_display_name${page._id}`, addressOf(page)),
      }),
    },
    lines: ['content_page_display_name'],
    picture: ({ image_path, image_name }) => (image_path && image_name ? `${image_path}/${image_name}` : undefined),
    fetch: getAllRecords,
  },
});
