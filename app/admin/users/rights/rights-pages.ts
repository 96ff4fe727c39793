/*
 * Declares the list, create, edit and view pages for three kinds of rights records that differ in
 * their core, title and address. A new record starts with `$known`, from which the choices of
 * role, user type and model are worked out without further requests. The matrix lives in the value
 * `$matrix`: `matrixOf` derives it from the record or the chosen model, the flag matrix control
 * edits it, and its rows are sent as `role_rights`.
 */
import { inject } from '@angular/core';
import { maySetRights } from '../../../../domain/admin/users/managing-people.ts';
import { recordsOfRole, takesRecord, uncoveredTypes } from '../../../../domain/admin/users/rights-coverage.ts';
import { isKeeper } from '../../../../domain/admin/users/rights-keepers.ts';
import { indexOf } from '../../../../domain/admin/users/rights-matrix.ts';
import {
  menuSettingsByRole,
  type RoleRights,
  roleRights,
  roleRightsByPage,
} from '../../../../domain/admin/users/role-rights.ts';
import { isPlatformRole } from '../../../../domain/admin/users/roles.ts';
import { fullName } from '../../../../domain/records/person.ts';
import type { RecordCore } from '../../../../domain/records/record-core.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { PublishedFiles } from '../../../core/configuration/published-files.ts';
import { LoggerService } from '../../../core/logger.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { session } from '../../../core/session/session.ts';
import { flagMatrix } from '../../../framework/controls/flag-matrix.ts';
import type { Option } from '../../../framework/controls/option.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { RequestNames } from '../request-names.ts';
import type { Matrix } from './matrix-groups.ts';
import { RightsMatrices } from './rights-matrices.ts';

type Context = FormContext<RoleRights>;
type Core = RecordCore<RoleRights>;

/** What a new record is chosen against. */
interface Known {
  readonly records: readonly RoleRights[];
  readonly roles: readonly (Option & { lookup_name: string })[];
  /**
   * Keyed by the role's `lookup_name`. A role without an entry gives undefined.
   */
  readonly types: Readonly<Partial<Record<string, readonly (Option & { ID: number })[]>>>;
}

/**
 * One shared constant, so that the control gets the same array each time while there is no matrix
 * yet.
 */
const NO_GROUPS: Matrix['groups'] = [];
const knownIn = ({ values }: Context) => values['$known'] as Known;
const matrixIn = ({ values }: Context) => values['$matrix'] as Matrix | null | undefined;
/**
 * The user type's record wins over the role's, being the more specific choice. Both fields hold
 * record IDs, so either can be fetched as a model. With neither chosen, `Number` gives NaN or 0,
 * which becomes undefined.
 */
const modelOf = ({ values }: Context) => Number(values['$existing_type'] || values['$existing_role']) || undefined;
const roleName = ({ user_role }: RoleRights) => inject(LookupNames).lookupLanguageTranslations(user_role.lookup_id);
const typeName = (record: RoleRights) => inject(RequestNames).typeOf(record);

/** The keepers' role-wide records can't be switched off. */
const maySwitch = ({ user_role, user_type_id, is_enabled }: RoleRights) =>
  !is_enabled || !!user_type_id || !isKeeper(user_role.lookup_name);

/** There are few records, and people search and sort them by the names that they read. */
async function namedRecords(core: Core, enterpriseId: number, force: boolean): Promise<RoleRights[]> {
  // Both services are fetched before the `await` below, as `inject` wouldn't work after it.
  const [lookups, names] = [inject(LookupNames), inject(RequestNames)];
  const { rows } = await inject(Collections)
    .of(core)
    .list([['enterprise.enterprise_id', enterpriseId]], force);
  // Makes copies with the names added, so the rows that came from the collection aren't altered.
  return rows.map((record) => ({
    ...record,
    user_role: {
      ...record.user_role,
      lookup_display_name: lookups.lookupLanguageTranslations(record.user_role.lookup_id),
    },
    user_type_display_name: names.typeOf(record),
  }));
}

async function readKnown(core: Core, enterpriseId: number): Promise<Known> {
  // The three calls start in the same turn, so each `inject` still runs within the injection
  // context.
  const [records, roles, types] = await Promise.all([
    namedRecords(core, enterpriseId, true),
    inject(ConfigurationService).lookupOptions('USER_ROLES', '', enterpriseId),
    inject(PublishedFiles).getDynamicJson<Known['types']>(enterpriseId, 'user_types', 'list', true),
  ]);
  // Platform roles are offered only when the enterprise ID is 0, and in either case the person's
  // own role decides which roles they may set rights for.
  return {
    records,
    types,
    roles: roles.filter(
      ({ lookup_name }) => (!enterpriseId || !isPlatformRole(lookup_name)) && maySetRights(session.role, lookup_name),
    ),
  };
}

/** Each role's first record stands for the role. */
const modelRoles = (context: Context): Option[] =>
  [...Map.groupBy(knownIn(context).records, ({ user_role }) => user_role.lookup_name).values()].map((records) => {
    // Prefers the record for the whole role, the one without a user type. If there are only
    // records for user types, the first one stands in. A group from `groupBy` has at least one
    // record, so index 0 exists.
    const model = records.find(({ user_type_id }) => !user_type_id) ?? records[0]!;
    return { ID: model._id, NAME: roleName(model) };
  });

function modelTypes(context: Context): Option[] {
  const { records } = knownIn(context);
  // The chosen role is stored as the ID of its model record, so the role's name has to be looked
  // up through that record.
  const model = records.find(({ _id }) => _id === Number(context.values['$existing_role']));
  return recordsOfRole(records, model?.user_role.lookup_name)
    .filter(({ user_type_id }) => user_type_id)
    .map((record) => ({ ID: record._id, NAME: typeName(record) }));
}

const ofChosenRole = (context: Context) =>
  recordsOfRole(knownIn(context).records, context.values.user_role?.lookup_name);

/** A model that can't be read, or that is no longer chosen, leaves the matrix as it is. */
async function matrixOf(core: Core, context: Context): Promise<Matrix | null | undefined> {
  const { record, enterprise } = context;
  // Read before anything is awaited, so the result is marked with the model it was really built
  // from, even if the person chooses another one meanwhile.
  const [model, before] = [modelOf(context), matrixIn(context)];
  // When the model is deselected, the ticks stay and only the mark is removed. With neither a
  // model nor a matrix, as on opening the form, the build below runs from the record, or from a
  // blank matrix for a new one.
  if (!model && before) return { ...before, model };
  // Injected ahead of the `try`, because the `catch` runs after an `await`.
  const [logger, refusals] = [inject(LoggerService), inject(Refusals)];
  try {
    return { ...(await inject(RightsMatrices).build(core, enterprise.enterprise_id, { record, model })), model };
  } catch (error) {
    logger.setLoggerError(core.path, model ? 'getExistingRoleInfo' : 'getDynamicFieldsList', error);
    // Every failure is logged, but the person is told only about a model that they chose
    // themselves.
    if (model) refusals.show(error);
    // The old matrix is marked with the new model although nothing was copied. Otherwise the two
    // would keep differing and the field would stay locked.
    return before && { ...before, model };
  }
}

/** Nobody can give back a right that they no longer have. */
function losesOwnRights(context: Context): boolean {
  const { record, values } = context;
  // Only a change to the person's own role can take rights from them. For a new record there is
  // nothing to lose, and the answer is false.
  if (record?.user_role.lookup_name !== session.role) return false;
  const now = indexOf(matrixIn(context)?.rows ?? []);
  // A right counts as taken if it was on and is now explicitly false. One that was on but has no
  // place in the current matrix gives undefined and doesn't count, so a removed menu raises no
  // question. Keys without '/actions/' are passed over.
  const isTaken = ([key, wasOn]: [string, boolean]) => wasOn && key.includes('/actions/') && now.get(key) === false;
  // Switching off the whole record counts as a loss too, whatever is ticked.
  return (record!.is_enabled && !values.is_enabled) || [...indexOf(record!.role_rights)].some(isTaken);
}

const rightsPages = (core: Core, title: string, base: string) =>
  kind(core, {
    title,
    base,
    fields: {
      $enterprise: shown('COMMON_PAGE_TITLES.ENTERPRISE', ({ enterprise }) => enterprise.short_name),
      $existing_role: {
        label: 'ROLE_RIGHTS.EXISTING_ROLE',
        in: ['create'],
        control: 'select',
        options: modelRoles,
        clears: ['$existing_type'],
      },
      $existing_type: {
        label: 'ROLE_RIGHTS.EXISTING_USER_TYPE',
        in: ['create'],
        control: 'search',
        picksOnly: true,
        options: modelTypes,
        dependsOn: ['$existing_role'],
        // Hidden when the chosen role has no records for single user types, as there would be
        // nothing to pick.
        when: (context) => modelTypes(context).length > 0,
      },
      user_role: { label: 'COMMON_FIELDS.ROLE', control: 'shown' },
      user_type_id: {
        ...shown<RoleRights>('USERS.USER_TYPE', ({ record }) => record && typeName(record)),
        when: ({ values }) => !!values.user_type_id,
      },
      is_enabled: { label: 'COMMON_FIELDS.ENABLED', locked: ({ record }) => !!record && !maySwitch(record) },
      $matrix: {
        ...flagMatrix<RoleRights>(
          core === roleRightsByPage ? 'ROLE_RIGHTS.PAGES' : 'ROLE_RIGHTS.MENUS',
          (context) => matrixIn(context)?.groups ?? NO_GROUPS,
        ),
        wide: true,
        // Runs again whenever one of the two model fields below changes.
        derive: (context) => matrixOf(core, context),
        dependsOn: ['$existing_role', '$existing_type'],
        // What is ticked while a model is being copied would take the place of the copy.
        locked: (context) => !!matrixIn(context) && matrixIn(context)!.model !== modelOf(context),
        // Sends all rows, including those that the groups leave out because the person can't give
        // them.
        send: (context) => ({ role_rights: matrixIn(context)?.rows ?? [] }),
      },
    },
    actions: {
      EDIT: {},
      VIEW: {},
      INACTIVATE: { only: 'sheet', when: (record) => record.is_enabled && maySwitch(record) },
      ACTIVATE: { only: 'sheet' },
      CHECKBOX: { only: 'table', when: maySwitch },
      BACK: { label: 'COMMON_BUTTONS.BUTTON_CLOSE' },
    },
    list: {
      columns: 'getRoleRightsColumnHeaders',
      track: 'ROLERIGHTS_LIST',
      cells: {
        'enterprise.short_name': (_record, { enterprise }) => enterprise.short_name,
        updated_by: ({ updated_by }) => fullName(updated_by),
      },
      fetch: ({ enterprise }, force) => namedRecords(core, enterprise.enterprise_id, force),
      lines: ['user_role', 'user_type_display_name'],
    },
    create: {
      track: 'ROLERIGHTS_CREATE',
      // Awaited before the form starts, so `knownIn` can rely on the value being there.
      start: async ({ enterprise }) => ({ $known: await readKnown(core, enterprise.enterprise_id) }),
      fields: {
        user_role: {
          control: 'select',
          options: (context) => {
            const { records, roles, types } = knownIn(context);
            return roles.filter(({ lookup_name }) =>
              takesRecord(recordsOfRole(records, lookup_name), types[lookup_name]),
            );
          },
          clears: ['user_type_id'],
        },
        user_type_id: {
          control: 'search',
          // While the chosen role has no record at all, no user type is asked for, and the new
          // record is for the whole role.
          when: (context) => ofChosenRole(context).length > 0,
          // Once the role has a record without a user type, a second one like it would be a
          // duplicate, so a type must be chosen. If its records are all for single types, the
          // field may stay empty.
          required: (context) => ofChosenRole(context).some(({ user_type_id }) => !user_type_id),
          options: (context) =>
            uncoveredTypes(ofChosenRole(context), knownIn(context).types[context.values.user_role?.lookup_name ?? '']),
          dependsOn: ['user_role'],
        },
      },
    },
    edit: {
      track: 'ROLERIGHTS_EDIT',
      title: roleName,
      // Role and user type are only displayed while editing, but still go into the body beside the
      // enterprise.
      body: ({ enterprise, values }) => ({
        enterprise,
        user_role: values.user_role,
        user_type_id: values.user_type_id,
      }),
      // Undefined means that saving goes ahead without a question.
      confirm: (context) => (losesOwnRights(context) ? 'ROLE_RIGHTS.CONFIRM_OWN' : undefined),
    },
    view: { track: 'ROLERIGHTS_VIEW', title: roleName },
  });

/**
 * The addresses and titles are all that is set apart here. Which matrix a kind gets follows from
 * its core, in `RightsMatrices.build`.
 */
export const rightsKinds = [
  rightsPages(roleRights, 'COMMON_PAGE_TITLES.ROLE_RIGHTS', '/admin/rolerights'),
  rightsPages(roleRightsByPage, 'COMMON_PAGE_TITLES.ROLE_RIGHTS_BY_PAGE', '/admin/rolerightsbypage'),
  rightsPages(menuSettingsByRole, 'COMMON_PAGE_TITLES.MENU_SETTINGS_BY_ROLE', '/configoptions/menusettingsbyrole'),
];
