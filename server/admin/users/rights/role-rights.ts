import { changesByMenu } from '../../../../domain/admin/users/rights-by-menu.ts';
import { childKey, type FlagIndex, indexOf, rowKey } from '../../../../domain/admin/users/rights-matrix.ts';
import {
  menuSettingsByRole,
  type RightsRow,
  type RoleRights,
  roleRights,
  roleRightsByPage,
} from '../../../../domain/admin/users/role-rights.ts';
import { isPlatformRole, PLATFORM_ROLES } from '../../../../domain/admin/users/roles.ts';
import { userType } from '../../../../domain/admin/users/user-type.ts';
import type { RecordCore } from '../../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../../domain/records/references.ts';
import { notAllowed, notValid } from '../../../engine/http/refusal.ts';
import { checkRight } from '../../../engine/records/access.ts';
import { isObject } from '../../../engine/records/clean-body.ts';
import { collection, type Draft } from '../../../engine/records/collection.ts';
import type { Present } from '../../../engine/records/hooks.ts';
import { lookupNames } from '../../../engine/records/lookup-names.ts';
import { enterpriseOf } from '../../../engine/records/read-records.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { publishBelow } from './rights-files.ts';
import { checkMenuSettings, checkPageRights, grantable } from './rights-limits.ts';
import { type RightsChanges, StoredRights } from './stored-rights.ts';

/** A shared record as one enterprise sees it. */
type Seen = RoleRights & { enterpriseObj?: { enterprise: EnterpriseRef; role_rights?: unknown } };

/** Checks a change, stores what follows from it in the other collections, and gives the record's new matrix. */
type Apply = (rights: StoredRights, flags: FlagIndex | undefined, switched: RightsChanges) => Promise<RightsChanges>;

const rightsOf = (work: Work, { enterprise, enterpriseObj, user_role, user_type_id }: Seen) =>
  new StoredRights(work, enterpriseObj?.enterprise ?? enterprise, user_role, user_type_id);

function flagsOf(rows: unknown): FlagIndex {
  const areObjects = (list: unknown = []): boolean => Array.isArray(list) && list.every(isObject);
  const isRow = ({ children }: RightsRow) =>
    !!children && areObjects(children) && children.every((one) => areObjects(one.actions ?? one.setting_fields));
  if (!areObjects(rows) || !(rows as RightsRow[]).every(isRow)) throw notValid('role_rights');
  return indexOf(rows as RightsRow[]);
}

async function checkCovered(draft: Draft<RoleRights>, work: Work): Promise<void> {
  const { lookup_id, lookup_name } = draft.user_role!;
  draft.user_role = { lookup_id, lookup_name };
  if (!draft.user_type_id) return void delete draft.user_type_id;
  const type = Number.isSafeInteger(draft.user_type_id) && (await work.records.get(userType, draft.user_type_id));
  const isKnown = type && [0, draft.enterprise!.enterprise_id].includes(type.enterprise.enterprise_id);
  if (!isKnown || type.user_role.lookup_name !== lookup_name) throw notValid('user_type_id');
}

async function withMatrix(
  rights: StoredRights,
  core: RecordCore<RoleRights>,
  flags: FlagIndex | undefined,
  switched: RightsChanges,
): Promise<RightsChanges> {
  const changes = { ...switched, ...(flags && { role_rights: await rights.matrix(core, flags) }) };
  await (core === roleRightsByPage ? checkPageRights : checkMenuSettings)(rights, changes);
  return changes;
}

/** A page that is opened to a role appears in its menus. */
async function showOpenedPages(rights: StoredRights, pages: readonly RightsRow[]): Promise<void> {
  const before = indexOf(await rights.matrix(roleRightsByPage));
  const opened = new Set(pages.filter((page) => page.is_enabled && !before.get(rowKey(page))).map(rowKey));
  const hidden = (await rights.matrix(menuSettingsByRole)).flatMap((menu) =>
    menu.children
      .filter((entry) => menu.is_enabled && !entry.is_enabled && opened.has(entry.page_name!))
      .map((entry) => [childKey(menu, entry), true] as const),
  );
  if (hidden.length)
    await rights.store(menuSettingsByRole, { role_rights: await rights.matrix(menuSettingsByRole, new Map(hidden)) });
}

const byPage: Apply = async (rights, flags, switched) => {
  const changes = await withMatrix(rights, roleRightsByPage, flags, switched);
  if (changes.role_rights) await showOpenedPages(rights, changes.role_rights);
  return changes;
};

const ofMenus: Apply = (rights, flags, switched) => withMatrix(rights, menuSettingsByRole, flags, switched);

/** The rights by menu are the other two kinds in one matrix, and are stored there, so that the three never disagree. */
const byMenu: Apply = async (rights, flags, switched) => {
  const edits = flags ? changesByMenu(await rights.byMenu(), flags) : new Map();
  for (const core of [roleRightsByPage, menuSettingsByRole])
    await rights.store(core, await withMatrix(rights, core, edits, switched));
  return { ...switched, role_rights: await rights.byMenu() };
};

/**
 * The list of rights by menu has a row wherever one of the other two has. It changes with them, so that a form of it which
 * was opened before doesn't send them as they were.
 */
async function mirror(
  rights: StoredRights,
  written: RecordCore<RoleRights>,
  { is_enabled: isEnabled, role_rights: rows }: RightsChanges,
): Promise<void> {
  const other = await rights.own(written === roleRightsByPage ? menuSettingsByRole : roleRightsByPage);
  await rights.store(roleRights, {
    is_enabled: isEnabled && other?.is_enabled !== false,
    role_rights: await rights.byMenu(written, rows),
  });
}

/** An enterprise uses the platform's rights until it sets its own. A record's role and user type never change. */
function rightsCollection(core: RecordCore<RoleRights>, apply: Apply) {
  return collection(core, {
    scope: 'shared',
    sort: '_id$1',
    access: { remove: 'nobody' },
    pick: { fields: ['user_role', 'user_type_id'], sort: '_id$1' },
    visible({ work: { caller }, query }) {
      const atPlatform = isPlatform(caller) && !Number(query?.['enterprise.enterprise_id']);
      return atPlatform ? undefined : { not: { path: 'user_role.lookup_name', is: PLATFORM_ROLES } };
    },
    sortAs: { 'user_role.lookup_display_name': 'user_role.lookup_name' },
    async beforeWrite({ draft, work, before }) {
      await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', ['rights']);
      if (!before) await checkCovered(draft, work);
      const rights = rightsOf(work, before ?? (draft as RoleRights));
      if (rights.enterprise.enterprise_id && isPlatformRole(rights.role.lookup_name))
        throw notAllowed("The rights of the platform's roles are set at the platform", 'REFUSALS.PLATFORM_ROLE');
      const { role_rights = before ? undefined : [], is_enabled } = draft;
      const switched = typeof is_enabled === 'boolean' && is_enabled !== before?.is_enabled ? { is_enabled } : {};
      const changes = await apply(rights, role_rights === undefined ? undefined : flagsOf(role_rights), switched);
      Object.assign(draft, { is_enabled: before?.is_enabled }, changes);
      if (core !== roleRights) await mirror(rights, core, draft);
    },
    afterWrite: ({ record, work }) => publishBelow(work, record.enterprise),
    async present({ records, work, request }: Present<Seen>) {
      const { enterprise } = records[0]?.enterpriseObj ?? work.caller;
      const roles = records.map(({ user_role }) => user_role);
      const nameOf = await lookupNames(roles, enterprise, request?.language ?? 'en', work);
      for (const record of records) {
        record.user_role = { ...record.user_role, lookup_display_name: nameOf(record.user_role) };
        delete record.enterpriseObj?.role_rights;
        if (request) record.role_rights = [];
        else if (core === roleRights) record.role_rights = await rightsOf(work, record).byMenu();
      }
    },
    reads: {
      grantable: {
        right: 'VIEW',
        async run({ work, query }) {
          const { enterprise_id } = await enterpriseOf(work, query['enterprise.enterprise_id']);
          await checkRight(work.server.collection(core.path)!, work, 'VIEW', enterprise_id);
          const keys = await grantable(work, enterprise_id);
          return { keys: keys ? [...keys] : null };
        },
      },
    },
  });
}

export default [
  rightsCollection(roleRights, byMenu),
  rightsCollection(roleRightsByPage, byPage),
  rightsCollection(menuSettingsByRole, ofMenus),
];
