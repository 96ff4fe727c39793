/*
 * Declares the list pages for schools and for countries from one shared template. The template
 * borrows the base path, module and status of the general enterprises declaration, so a row's
 * view, edit and status pages are those of that declaration. Schools add their own actions and a
 * name cell that either switches to the school or links to its page, depending on what
 * switchDataOf returns.
 */
import { inject } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import { getSwithEnterpriseInputData } from '../../core/tenants/switch-data.ts';
import type { RecordActionTable } from '../../framework/actions/record-action.ts';
import { kind } from '../../framework/kinds/kind.ts';
import type { ListDeclaration } from '../../framework/lists/list-declaration.ts';
import { enterpriseCell, linkCell } from '../../framework/table/link-cell.ts';
import { createChild, enterpriseRows, enterprises, mayCreate } from './enterprises.ts';
import { referralCodes, type School, subscribe } from './school-actions.ts';

/** The list of one type of enterprises; all that can be done with them is done on the enterprises' own pages. */
const ofType = (
  type: 'SCHOOLS' | 'COUNTRIES',
  list: Partial<ListDeclaration<Enterprise>> & Pick<ListDeclaration<Enterprise>, 'columns'>,
  actions: RecordActionTable<Enterprise> = {},
) => {
  // The annotation makes the compiler check that both type names are page kinds as well.
  const page: PageKind = type;
  const own = (mode: string) => `${enterprises.base}/:id/${mode}`;
  // The type name drives the title, the address and the filter: SCHOOLS gives
  // COMMON_PAGE_TITLES.SCHOOLS and /enterprises/schools. The given actions are spread last, so
  // they replace defaults of the same name, as VIEW does for schools.
  return kind(enterprise, {
    page,
    title: `COMMON_PAGE_TITLES.${type}`,
    base: `/enterprises/${type.toLowerCase()}`,
    paths: { create: `${enterprises.base}/create`, edit: own('edit'), view: own('view'), status: own('status') },
    module: enterprises.module,
    fields: {},
    status: enterprises.status,
    actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {}, ...actions },
    list: {
      track: 'ENTERPRISE_LIST',
      create: mayCreate,
      tiles: true,
      allEnterprises: true,
      // Keeps the list to this one type. A query in the list argument would replace it, because
      // that argument is spread later.
      query: () => [['enterprise_type.lookup_name', type]],
      ...enterpriseRows,
      ...list,
    },
  });
};

const viewPath = ({ _id }: Enterprise) => `${enterprises.base}/${_id}/view`;

/** The data needed to switch to the school; undefined when the person has no profile there. */
function switchDataOf(school: School): string {
  // One of three grounds is enough: a home enterprise of 0, an ACTIVE profile in the school, or a
  // school whose parent is the home enterprise. Otherwise the result is an empty string, which
  // callers must test before parsing.
  const home = session.enterpriseId;
  const mayEnter =
    home === 0 || school.userProfileStatus?.lookup_name === 'ACTIVE' || school.parent_enterprise_id?._id === home;
  return mayEnter ? getSwithEnterpriseInputData(school) : '';
}

/**
 * Calls inject, so it has to run within an injection context.
 */
const mayOpen = () => inject(RightsService).can('ENTERPRISES', 'VIEW');

export const schools = ofType(
  'SCHOOLS',
  {
    columns: 'getSchoolsColumnHeaders',
    sortAs: { shortNameLink: 'short_name' },
    cells: {
      ...enterpriseRows.cells,
      // The cells given here replace those of enterpriseRows as a whole, hence the spread above.
      // Without the VIEW right the name is plain text; with it, switch data makes an entering cell
      // and its absence a link to the view page.
      shortNameLink: (row) => {
        const [text, id, data] = [row.short_name, `school${row._id}`, switchDataOf(row as School)];
        if (!mayOpen()) return text;
        return {
          text,
          markup: data ? enterpriseCell(text, id, JSON.parse(data) as object) : linkCell(text, id, viewPath(row)),
        };
      },
    },
  },
  {
    VIEW: { right: ['ENTERPRISES', 'VIEW'] },
    CHILD_CREATE: createChild,
    SUBSCRIBE: subscribe,
    REFERRAL_CODES: referralCodes,
    ENTER: {
      only: 'tap',
      right: ['ENTERPRISES', 'VIEW'],
      // Guards run below: JSON.parse throws on an empty string.
      when: (row) => !!switchDataOf(row as School),
      run: (row) => inject(SharedService).emitSwitchEnterprise(JSON.parse(switchDataOf(row as School))),
    },
  },
);
/**
 * Without cells or actions of its own, this list keeps the shared cells and the four default
 * actions.
 */
export const countries = ofType('COUNTRIES', { columns: 'getCountriesColumnHeaders' });
