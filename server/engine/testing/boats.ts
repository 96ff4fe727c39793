import { listView, type ListViewField } from '../../../domain/config/list-view.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import { roleRightsByPage } from '../../../domain/users/role-rights.ts';
import type { Provided } from '../areas.ts';
import { ruleBroken } from '../http/refusal.ts';
import { publication } from '../publisher/publication.ts';
import { collection, type Collection } from '../records/collection.ts';
import { seed } from '../seeds/seed.ts';
import { unseal } from '../session/secrets.ts';
import { boat } from './boat.ts';

const boats: readonly Provided[] = [
  // Everyone keeps boats of their own; administrators keep all.
  collection(boat, {
    access: { write: 'own' },
    owned: ['trips'],
    deep: ['berth'],
    pick: { fields: ['registration'] },
    beforeWrite(draft, _work, before) {
      if (draft.name === 'Titanic') throw ruleBroken(4711, 'This boat sinks', draft.name);
      if (!before) draft.trips = 0;
    },
    import: { key: ['registration'], columns: ['registration', 'name', 'length_m', 'is_afloat', 'launched_on', 'status', 'crew.name', 'crew.role'] },
    actions: {
      /** Two boats in one request. */
      Pair: {
        async run(work, { body }) {
          const own = { enterprise: work.caller.enterprise, registration: String(body['registration']) };
          const port = await work.records.insert(boat, { ...own, name: 'port' });
          return [port, await work.records.insert(boat, { ...own, name: 'starboard' })];
        },
      },
      Call: { run: async ({ server }, { record }) => ({ key: unseal(record!.radio_key!, server.signingKey) }) },
      Sail: { run: (work, { record }) => work.records.update(boat, record!._id, { trips: record!.trips! + 1 }) },
    },
  }) as unknown as Collection,
  publication('boats', {
    from: ['boats'],
    async files(work, enterpriseId) {
      const own = await work.records.find(boat, { path: 'enterprise.enterprise_id', is: enterpriseId });
      return { 'boats/names.json': own.map(({ _id, name, language_translations }) => ({ _id, name, language_translations })) };
    },
  }),
  // Administrators may import them.
  seed('boat rights', 30, async ({ work, enterprise }) => {
    for (const rights of await work.records.find(roleRightsByPage, { path: 'user_role.lookup_name', is: 'ENTERPRISE_ADMIN' })) {
      const actions = rights.role_rights.find((row) => row.page_name === boat.page)?.children.find((child) => child.setting === 'actions');
      actions?.setting_fields?.push({ field: pageSettingFieldsEnum.IMPORT, is_enabled: true });
      // The third enterprise also wants to decide about new enterprises, which is the platform's business.
      const setting_fields = [pageSettingFieldsEnum.VIEW, pageSettingFieldsEnum.APPROVE].map((field) => ({ field, is_enabled: true }));
      const children = [{ setting: 'actions', displayname: 'actions', is_enabled: true, setting_fields }];
      const greedy = rights.role_rights.map((row) => (row.page_name === 'ENTERPRISE_REGISTRATION_APPROVALS' ? { ...row, children } : row));
      const enterprises = [{ enterprise: enterprise(3), role_rights: greedy }];
      await work.records.update(roleRightsByPage, rights._id, { role_rights: rights.role_rights, enterprises } as object);
    }
  }),
  // The phone list of the third enterprise is laid out: "Aurora (100)", and below it "1 May 2020" beside its name.
  seed('boat lines', 30, async ({ add, enterprise }) => {
    const field = (row: number, place: number, name: string, more: Partial<ListViewField> = {}) =>
      add(listView, {
        enterprise: enterprise(3),
        module_view: { page: { page_name: boat.page }, table: { name: boat.path }, field: name } as ListViewField['module_view'],
        row_number: String(row),
        seq_number: String(place),
        ...more,
      });
    await field(2, 1, 'launched_on', { date_type: { lookup_id: 1, lookup_name: 'D MMM YYYY' }, is_alignment_enabled: true, display_enterprise: true });
    await field(1, 10, 'registration', { enclosed: { lookup_id: 2, lookup_name: 'PARENTHESES' } });
    await field(1, 9, 'name');
  }),
];

export default boats;
