/*
 * Declares how branch records are listed, created, edited, viewed and given another status, then
 * mounts the same declaration a second time below an enterprise. A new branch starts from values
 * of its enterprise: the place values, worked out with the address marked primary, and the
 * preferences. The second mount keeps the fields and actions and replaces the base, some paths,
 * the page names and the parent.
 */
import { branch, type Branch } from '../../../domain/facilities/sites/branch.ts';
import { storedAttributes } from '../../framework/blocks/attributes-part.ts';
import { reasonFields } from '../../framework/field-groups/reason-fields.ts';
import { fromEnterprise } from '../../framework/forms/from-enterprise.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { askWhileBooked } from './booked-ahead.ts';
import { belowEnterprise, likeTheEnterprise, placeFields } from './place-fields.ts';

/**
 * Both mounts spread these two paths, so editing a branch and changing its status use the same
 * routes from either list.
 */
const paths = { edit: '/enterprises/:id/branches/edit', status: '/enterprises/:id/branches/status' };

export const branches = kind(branch, {
  title: 'COMMON_PAGE_TITLES.BRANCHES',
  recordTitle: 'COMMON_PAGE_TITLES.BRANCH',
  base: '/branches/branches',
  paths: { ...paths, list: '/branches/branches/list', create: '/enterprises/:enterpriseId/branches/create' },
  fields: {
    branch_name: { label: 'BRANCHES.BRANCH_NAME', in: ['create', 'view'] },
    branch_short_name: { label: 'BRANCHES.BRANCH_SHORT_NAME', in: ['create', 'view'] },
    branch_type: { label: 'COMMON_FIELDS.TYPE', pick: 0 },
    branch_sub_type: { label: 'COMMON_FIELDS.SUB_TYPE', pick: 0 },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, in: ['create', 'view'] },
    ...reasonFields<Branch>(),
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    branch_icon_file_path: {
      label: 'FACILITIES.ICON',
      // While viewing, the icon needs a stored file name, because the path holds only the folder;
      // the other modes show the field even when it is empty.
      when: ({ mode, values }) => mode !== 'view' || !!values.branch_icon_file_name,
    },
    ...placeFields<Branch>(),
    attributes: storedAttributes('BRANCHES'),
    preferences: {
      title: 'ENTERPRISES.PREFERENCES',
      in: ['create', 'edit'],
      part: () => import('../../framework/blocks/preferences.component.ts').then((file) => file.PreferencesComponent),
    },
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {} },
  list: {
    columns: 'getBranchesColumnHeaders',
    lines: ['branch_name', ['branch_type', 'address.city', 'status']],
    // A missing name is returned as it is, so no path ending in "undefined" is built; folder "a/b"
    // with name "c.png" gives "a/b/c.png".
    picture: ({ branch_icon_file_path: folder, branch_icon_file_name: name }) => name && `${folder}/${name}`,
  },
  create: {
    start: fromEnterprise<Branch>((one) => ({
      ...likeTheEnterprise(
        one,
        one.address?.find(({ primary }) => primary),
      ),
      preferences: one.preferences,
    })),
  },
  edit: { title: ({ branch_short_name }) => branch_short_name },
  view: { track: 'ENTERPRISE_VIEW' },
  status: { statuses: 'BRANCH_STATUSES', reasons: 'REASONS_PLACE', prepare: askWhileBooked(branch) },
});

/**
 * Rights go by BRANCHES here too, although the page has a name of its own.
 */
export const branchesOfEnterprise = mount(branches, {
  base: '/enterprises/:parentId/branches',
  paths: { ...paths, view: '/enterprises/:id/branches/enterprise-view' },
  page: 'ENTERPRISE_BRANCHES',
  rightsPage: 'BRANCHES',
  parent: belowEnterprise,
});
