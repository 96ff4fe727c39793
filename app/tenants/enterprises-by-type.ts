/*
 * Declares two list pages over the one enterprise record, one for schools and one for countries,
 * each held to its type by a fixed query. Their create, edit, view and status paths lead to the
 * pages under `enterprises.base`, which is why no form fields are declared here. Countries take
 * the shared defaults as they are; schools add row actions, a sortable name cell and their own way
 * of opening a row. That cell and that opening both work out the switch data first and fall back
 * to the school's view page where there is none.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import type { PageKind } from '../../domain/constants/pages.ts';
import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { escapeMarkup } from '../../domain/records/phone-list-lines.ts';
import { enterprise, type Enterprise } from '../../domain/tenants/enterprise.ts';
import { stored } from '../core/local-storage.ts';
import { RightsService } from '../core/rights/rights-service.ts';
import { SharedService } from '../core/shared-service.ts';
import { getSwithEnterpriseInputData } from '../core/tenants/switch-data.ts';
import { kind, type ListDeclaration } from '../framework/kinds/kind.ts';
import { enterpriseCell, linkCell } from '../framework/table/link-cell.ts';
import { createChild, enterprises, nameCountry } from './enterprises.ts';
import { referralCodes, type School, subscribe } from './school-actions.ts';

/** The list of one type of enterprises; all that can be done with them is done on the enterprises' own pages. */
const ofType = (type: 'SCHOOLS' | 'COUNTRIES', list: Partial<ListDeclaration<Enterprise>> & Pick<ListDeclaration<Enterprise>, 'columns'>) => {
  const page: PageKind = type;
  // Keeps `:id` as a route placeholder, so `own('edit')` ends in `/:id/edit`; `viewPath` is the
  // one that fills in a real id.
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
      // The caller's `list` is spread in after these defaults, so a `row` or `actions` given there
      // replaces the default as a whole.
      query: () => [['enterprise_type.lookup_name', type]],
      row: nameCountry,
      ...list,
    },
  });
};

const viewPath = ({ _id }: Enterprise) => `${enterprises.base}/${_id}/view`;
const view = (school: Enterprise) => inject(Router).navigateByUrl(viewPath(school));

/** What the app needs to go on in the school; nothing where the person has no place in it. */
function switchDataOf(school: School): string {
  // The stored id is text, so the parent's id is made text as well: a home of '12' matches a
  // parent with the id 12. A school without a parent compares as 'undefined' and needs one of the
  // other two conditions.
  const home = stored(storageKeysEnum.LOG_IN_ENTERPRISE_ID);
  const mayEnter = home === '0' || school.userProfileStatus?.lookup_name === 'ACTIVE' || String(school.parent_enterprise_id?._id) === home;
  return mayEnter ? getSwithEnterpriseInputData(school) : '';
}

const mayOpen = () => inject(RightsService).can('ENTERPRISES', 'VIEW');

export const schools = ofType('SCHOOLS', {
  columns: 'getSchoolsColumnHeaders',
  actions: ['EDIT', 'STATUS'],
  on: {
    VIEW: { right: ['ENTERPRISES', 'VIEW'], run: view },
    CHILD_CREATE: createChild,
    SUBSCRIBE: subscribe,
    REFERRAL_CODES: referralCodes,
  },
  sortAs: { shortNameLink: 'short_name' },
  row: (row) => {
    // This `row` replaces the default of `ofType`, so the country has to be named here again.
    nameCountry(row);
    const [name, id, data] = [row.short_name, `school${row._id}`, switchDataOf(row as School)];
    if (!mayOpen()) row['shortNameLink'] = escapeMarkup(name);
    else row['shortNameLink'] = data ? enterpriseCell(name, id, JSON.parse(data) as object) : linkCell(name, id, viewPath(row));
  },
  // Follows the same order of cases as the name cell: without the right to view nothing happens,
  // with switch data the app changes enterprise, and otherwise the view page opens. The data is
  // tested before it is parsed.
  open: (row) => {
    const data = switchDataOf(row as School);
    if (!mayOpen()) return;
    if (data) inject(SharedService).emitSwitchEnterprise(JSON.parse(data));
    else void view(row);
  },
});
export const countries = ofType('COUNTRIES', { columns: 'getCountriesColumnHeaders' });
