import { text } from '../../../domain/records/fields.ts';
import { listView, type ListViewField } from '../../../domain/admin/config/list-view.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import { roleRightsByPage } from '../../../domain/admin/users/role-rights.ts';
import type { Provided } from '../areas.ts';
import { ruleBroken } from '../http/refusal.ts';
import { publication } from '../publisher/publication.ts';
import { collection, action } from '../records/collection.ts';
import { view } from '../records/view.ts';
import { seed } from '../seeds/seed.ts';
import { unseal } from '../session/secrets.ts';
import { boat } from './boat.ts';
import { crewPlaces } from './crews.ts';
import { guestbook, logbooks } from './logbooks.ts';

const boats: readonly Provided[] = [
  // Everyone keeps boats of their own; administrators keep all.
  collection(boat, {
    access: {
      read: 'members',
      fromParent: 'pick',
      write: 'own',
      fields: [
        'name',
        'registration',
        'length_m',
        'places',
        'is_afloat',
        'launched_on',
        'laid_up_at',
        'status',
        'skipper',
        'mother_ship',
        'berth',
        'crew',
        'tags',
        'notes',
        'hull_color',
        'radio_key',
        'picture_path',
        'papers',
        'language_translations',
      ],
    },
    deep: ['berth'],
    pick: { fields: ['registration'] },
    beforeWrite({ draft, before }) {
      if (draft.name === 'Titanic') throw ruleBroken(4711, 'This boat sinks', draft.name);
      if (!before) draft.trips = 0;
    },
    forRules({ records, work }) {
      for (const one of records) one.is_own = one.created_by?._id === work.caller.profileId;
    },
    report: {
      title: ['Fleet', ''],
      columns: {
        name: ['Name', ''],
        status: ['Status', 'COMMON_FIELDS.STATUS'],
        is_afloat: ['Afloat', ''],
        launched_on: ['Launched', ''],
        'crew.name': ['Crew', ''],
        radio_key: ['Key', ''],
      },
    },
    import: {
      key: ['registration'],
      columns: ['registration', 'name', 'length_m', 'is_afloat', 'launched_on', 'status', 'crew.name', 'crew.role'],
    },
    actions: {
      /** Two boats in one request. */
      Pair: action({
        openTo: 'members',
        takes: { registration: text() },
        async run({ work, values }) {
          const own = { enterprise: work.caller.enterprise, registration: values.registration };
          const port = await work.records.insert(boat, { ...own, name: 'port' });
          return [port, await work.records.insert(boat, { ...own, name: 'starboard' })];
        },
      }),
      Call: {
        openTo: 'members',
        run: async ({ work: { server }, record }) => ({ key: unseal(record!.radio_key!, server.signingKey) }),
      },
      // Its right is the core's.
      Paint: { run: ({ work, record }) => work.records.update(boat, record!._id, { hull_color: '#ffffff' }) },
      Sail: {
        openTo: 'members',
        run: ({ work, record }) => work.records.update(boat, record!._id, { trips: record!.trips! + 1 }),
      },
    },
  }),
  crewPlaces,
  logbooks,
  guestbook,
  view({ ...boat, path: 'floatingboats' }, collection(boat), {
    access: { read: 'members' },
    where: { path: 'is_afloat', is: true },
  }),
  publication('boats', {
    from: ['boats'],
    async files(work, enterpriseId) {
      const own = await work.records.find(boat, { path: 'enterprise.enterprise_id', is: enterpriseId });
      return {
        'boats/names.json': own.map(({ _id, name, language_translations }) => ({ _id, name, language_translations })),
      };
    },
  }),
  // Administrators may import them.
  seed('boat rights', 30, async ({ work, enterprise }) => {
    for (const rights of await work.records.find(roleRightsByPage, {
      path: 'user_role.lookup_name',
      is: 'ENTERPRISE_ADMIN',
    })) {
      const actions = rights.role_rights
        .find((row) => row.page_name === boat.page)
        ?.children.find((child) => child.setting === 'actions');
      actions?.setting_fields?.push({ field: pageSettingFieldsEnum.IMPORT, is_enabled: true });
      // The third enterprise also wants to decide about new enterprises, which is the platform's business.
      const setting_fields = [pageSettingFieldsEnum.VIEW, pageSettingFieldsEnum.APPROVE].map((field) => ({
        field,
        is_enabled: true,
      }));
      const children = [{ setting: 'actions', displayname: 'actions', is_enabled: true, setting_fields }];
      const greedy = rights.role_rights.map((row) =>
        row.page_name === 'ENTERPRISE_REGISTRATION_APPROVALS' ? { ...row, children } : row,
      );
      const enterprises = [{ enterprise: enterprise(3), role_rights: greedy }];
      await work.records.update(roleRightsByPage, rights._id, {
        role_rights: rights.role_rights,
        enterprises,
      } as object);
    }
  }),
  // The phone list of the third enterprise is laid out: "Aurora (100)", and below it "1 May 2020" beside its name.
  seed('boat lines', 30, async ({ add, enterprise }) => {
    const field = (row: number, place: number, name: string, more: Partial<ListViewField> = {}) =>
      add(listView, {
        enterprise: enterprise(3),
        module_view: {
          page: { page_name: boat.page },
          table: { name: boat.path },
          field: name,
        } as ListViewField['module_view'],
        row_number: String(row),
        seq_number: String(place),
        ...more,
      });
    await field(2, 1, 'launched_on', {
      date_type: { lookup_id: 1, lookup_name: 'D MMM YYYY' },
      is_alignment_enabled: true,
      display_enterprise: true,
    });
    await field(1, 10, 'registration', { enclosed: { lookup_id: 2, lookup_name: 'PARENTHESES' } });
    await field(1, 9, 'name');
    await field(3, 1, 'status.lookup_name');
  }),
];

export default boats;
