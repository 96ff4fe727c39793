import type { PageKind } from '../../domain/constants/pages.ts';
import { enterprise, type Enterprise } from '../../domain/tenants/enterprise.ts';
import { kind, type ListDeclaration } from '../framework/kinds/kind.ts';
import { createChild, enterprises } from './enterprises.ts';

/** The list of one type of enterprises; all that can be done with them is done on the enterprises' own pages. */
const ofType = (type: 'SCHOOLS' | 'COUNTRIES', list: Partial<ListDeclaration<Enterprise>> & Pick<ListDeclaration<Enterprise>, 'columns'>) => {
  const page: PageKind = type;
  const own = (mode: string) => `${enterprises.base}/:id/${mode}`;
  return kind(enterprise, {
    page,
    title: `COMMON_PAGE_TITLES.${type}`,
    base: `/enterprises/${type.toLowerCase()}`,
    paths: { create: `${enterprises.base}/create`, edit: own('edit'), view: own('view'), status: own('status') },
    module: enterprises.module,
    fields: {},
    status: enterprises.status,
    list: {
      track: 'ENTERPRISE_LIST',
      actions: ['EDIT', 'VIEW', 'STATUS'],
      create: ['ENTERPRISES', 'CREATE'],
      tiles: 'Enterprises',
      allEnterprises: true,
      query: () => [['enterprise_type.lookup_name', type]],
      ...list,
    },
  });
};

export const schools = ofType('SCHOOLS', { columns: 'getSchoolsColumnHeaders', links: ['short_name'], on: { CHILD_CREATE: createChild } });
export const countries = ofType('COUNTRIES', { columns: 'getCountriesColumnHeaders' });
