import { expect, test } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { GeneralSettings } from '../../../domain/admin/config/general-settings.ts';
import { setAt } from '../../../domain/records/paths.ts';
import { highlightsCore } from '../../../domain/social/posts/highlights.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Work } from '../../engine/work.ts';
import { checkSettings } from './check-settings.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const optionNamed = async (name: string) =>
  (await admin.list<ConfigOption>(`configoptions?type=list&configoption_name=${name}`)).rows[0]!;
const save = ({ _id }: ConfigOption, configoption_json: unknown) =>
  admin.ask('PUT', `configoptions/${_id}`, { configoption_json });

test.each([
  ['generalSettings', 'generalConfigOptions.facility_background_colors.reserved', 'orange'],
  ['generalSettings', 'generalConfigOptions.max_group_members', -1],
  ['generalSettings', 'generalConfigOptions.groupsParticipants', null],
  ['generalSettings', 'languages', [{ language_id: 99, language_name: 'KLINGON' }]],
  ['tavrinPluginSettings', 'max_reservations', 'many'],
  ['estoreSettings', 'estoreConfigOptions.enterprise_estore_url', 'javascript:alert(1)'],
  ['estoreSettings', 'estoreConfigOptions.vorlan_framework_estore_url', 'http://shop.example.org'],
])('%s refuse a value for %s that their form would not take', async (name, field, value) => {
  const option = await optionNamed(name);
  const changed = structuredClone(option.configoption_json) as object;
  setAt(changed, field, value);
  expect(await save(option, changed)).toMatchObject({ status: 400, body: { field } });
});

test('hosted calls need their keys, which stay when they are left empty', async () => {
  const option = await optionNamed('generalSettings');
  const { generalConfigOptions: calls } = option.configoption_json as unknown as GeneralSettings;
  const saveCalls = (more: object) =>
    save(option, { ...option.configoption_json, generalConfigOptions: { ...calls, jaas_service: 'JAAS', ...more } });
  const keys = { jaas_app_key: 'ridge', jaas_private_key_id: 'k-1' };
  expect((await saveCalls(keys)).body).toMatchObject({ field: 'generalConfigOptions.jaas_private_key' });
  expect((await saveCalls({ ...keys, jaas_private_key: 'hush' })).status).toBe(200);
  expect((await saveCalls({ ...keys, jaas_private_key: '' })).status).toBe(200);
});

test('an entry that was stored before a rule came stays valid until it is changed', async () => {
  const work = { now: new Date(), server: { settings: { clientFolder: '' } } } as unknown as Work;
  const period = { start_datetime: '2026-03-01T08:00:00.000Z', close_datetime: '2026-03-09T08:00:00.000Z' };
  const entry = { object_type: 1, object_name: 2, ...period, enabled: true };
  const old = { ...entry, object_name: 3, close_datetime: '2001-01-01T00:00:00.000Z' };
  const check = (...entries: object[]) => checkSettings(highlightsCore, { entries }, { entries: [old] }, work);
  await check(old, entry);
  const late = { body: { field: 'entries.0.close_datetime' } };
  await expect(check({ ...old, enabled: false }, entry)).rejects.toMatchObject(late);
  await expect(check(entry, { ...entry, enabled: false })).rejects.toMatchObject({ body: { statusCode: 409 } });
});

test('an administrator without a settings page reads of its option what members do', async () => {
  const [office, member] = [await server.signIn('ridge.office'), await server.signIn('ridge.member')];
  const read = async (who: typeof office) => {
    const { rows } = await who.list<ConfigOption>('configoptions?type=list&limit=100&sort=configoption_name$1');
    const named = ['cacheConfigOptions', 'generalSettings', 'theme'];
    return rows.filter((one) => named.includes(one.configoption_name)).map((one) => one.configoption_json);
  };
  const [all, [general]] = [await read(admin), await read(member)];
  expect(all).toHaveLength(3);
  expect(await read(office)).toEqual(all);
  await setRights(admin, 'ADMIN', { GENERAL_SETTINGS: false, CACHE_SETTINGS: false });
  expect(await read(office)).toEqual([general, all[2]]);
  expect(await read(admin)).toEqual(all);
});
