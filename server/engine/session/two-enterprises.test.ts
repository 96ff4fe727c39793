import { expect, test } from 'vitest';
import type { StoredRecord } from '../../../domain/records/references.ts';
import type { WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { pageIdOf } from '../pages/page-id.ts';
import { codeIn, mailsTo } from '../testing/outbox.ts';
import { startTestServer } from '../testing/test-server.ts';

const [RIDGE, HARBOUR, MAPLE] = [1, 3, 4];
const MEMBER = 'ENTERPRISE_END_USER';

const server = await startTestServer();
// An administrator of a company who is a school's fan, one who is a member of another school, and an employee.
await server.admit('harbour.admin', RIDGE);
await server.admit('harbour.employee', RIDGE, MEMBER);
await server.admit('ridge.admin', MAPLE, MEMBER);
await server.admit('ridge.office', HARBOUR, MEMBER);
const [ridge, company, employee, fan, member] = await Promise.all(
  ['ridge.admin', 'harbour.admin', 'harbour.employee', 'ridge.fan', 'ridge.coach'].map((one) => server.signIn(one)),
);
const [maple, platform] = [await server.signIn('demo.admin', MAPLE), await server.signIn('super.admin')];

/** Switches off the first record of a collection. */
async function disabled(path: string, enterprise = RIDGE): Promise<string> {
  const admin = enterprise === RIDGE ? ridge! : maple;
  const [first] = (await admin.list(`${path}?type=list&is_enabled=true&enterprise.enterprise_id=${enterprise}`)).rows;
  await admin.put(`${path}/${first!._id}`, { is_enabled: false });
  return `${path}/${first!._id}`;
}

test.each(['coupons', 'faqs', 'funfacts', 'dashboards'])(
  'shows %s that are switched off to nobody whose right to them is elsewhere',
  async (path) => {
    const closed = await disabled(path);
    const there = `${path}?type=list&is_enabled=false&enterprise.enterprise_id=${RIDGE}`;
    expect((await ridge!.ask('GET', closed)).status).toBe(200);
    for (const [guest, local] of [
      [company!, fan!],
      [employee!, member!],
    ] as const) {
      const { status } = await guest.ask('GET', closed);
      expect([403, 404]).toContain(status);
      expect(status).toBe((await local.ask('GET', closed)).status);
      const listed = await guest.ask('GET', there);
      expect(listed.status === 403 || (listed.body as { rows: [] }).rows).toEqual(listed.status === 403 || []);
    }
  },
);

test('answers about the enterprise in which the request was judged, however it is named', async () => {
  const visiting = await server.signIn('harbour.admin', RIDGE);
  const [own] = (await company!.list('events?type=list')).rows;
  const organizers = await company!.get('events?type=organizers');
  expect(await visiting.get(`events?type=organizers&enterpriseId=${HARBOUR}`)).toEqual(organizers);
  const besides = `events/${own!._id}?type=organizers&enterprise.enterprise_id=${RIDGE}`;
  expect(await company!.get(besides)).toEqual(organizers);
  const archive = await visiting.ask('GET', `buildmanager?type=data&enterpriseId=${HARBOUR}`);
  expect(archive.headers.get('content-disposition')).toContain(`enterprise-${HARBOUR}-`);
});

const syncId = pageIdOf('CUSTOM_SCREEN_STATIC_CONTENT');
const publishing = (selectedEnterpriseId: number, isMasterPublish = false) => ({
  syncId,
  selectedEnterpriseId,
  isMasterPublish,
});

test('publishes data only where one has the right to', async () => {
  const publish = async (who: typeof ridge, enterprise: number, master = '') =>
    (await who!.ask('POST', `dataversions?action=${master}publish`, publishing(enterprise, !!master))).status;
  expect([
    await publish(company, RIDGE),
    await publish(company, RIDGE, 'master'),
    await publish(ridge, MAPLE),
    await publish(employee, HARBOUR),
    await publish(ridge, RIDGE),
  ]).toEqual([403, 403, 403, 403, 200]);
  const [version] = (await ridge!.list('dataversions?type=list')).rows;
  expect((await company!.ask('PATCH', `dataversions/${version!._id}?action=rollback`, {})).status).toBe(403);
});

test('mails only the people of an enterprise where one publishes e-mails', async () => {
  const write = async (who: typeof ridge, object_id: number, type: string) =>
    (
      await who!.ask('POST', 'emails', {
        object: { object_type: { page_name: 'EVENTS' }, object_id },
        from: 'office@example.org',
        subject: 'Join us',
        type,
      })
    ).status;
  const eventIn = async (enterprise: number) =>
    (await company!.get<StoredRecord[]>(`events?type=drop&enterprise.enterprise_id=${enterprise}`))[0]!._id;
  const [school, own] = [await eventIn(RIDGE), await eventIn(HARBOUR)];
  expect([await write(company, school, 'PUBLISH'), await write(company, own, 'PUBLISH')]).toEqual([403, 200]);
});

test('corrects the account of somebody who is at most a fan elsewhere, and of nobody else', async () => {
  const profileOf = async (account: string, enterprise: number) =>
    (await (await server.signIn(account, enterprise)).list('userprofiles?type=list')).rows[0]!._id;
  const rename = async (who: typeof ridge, account: string, enterprise: number) => {
    const path = `userprofiles/${await profileOf(account, enterprise)}`;
    return (await who!.ask('PATCH', path, { user_alias_name: `${account}.${enterprise}` })).status;
  };
  await server.admit('harbour.hr', RIDGE);
  expect([
    await rename(company, 'ridge.office', HARBOUR),
    await rename(company, 'harbour.employee', HARBOUR),
    await rename(company, 'harbour.hr', HARBOUR),
    await rename(platform, 'ridge.office', HARBOUR),
  ]).toEqual([403, 403, 200, 200]);
});

test('lets nobody decide about themself by signing in elsewhere', async () => {
  await server.admit('harbour.hr', RIDGE).catch(() => undefined);
  const [{ _id: me }] = (await (await server.signIn('harbour.hr', HARBOUR)).list('userprofiles?type=list')).rows as [
    StoredRecord,
  ];
  const own = async (path: string, key: string) =>
    (await company!.list(`${path}?type=list&${key}=${me}&enterprise.enterprise_id=${HARBOUR}`)).rows[0]!._id;
  const resource = await own('workresources', 'user_profile_id');
  const profile = await own('workresourcepayprofiles', 'user_profile_id');
  for (const enterprise of [HARBOUR, RIDGE]) {
    const clerk = await server.signIn('harbour.hr', enterprise);
    const status = async (path: string, changes: object) => (await clerk.ask('PUT', path, changes)).status;
    expect([
      await status(`workresources/${resource}`, { short_name: 'Boss' }),
      await status(`workresourcepayprofiles/${profile}`, { gross_salary: 99_999 }),
    ]).toEqual([403, 403]);
  }
  const { rows } = await company!.list<WorkResource>('workresources?type=list');
  const colleague = rows.find(({ _id }) => _id !== resource)!;
  const away = await server.signIn('harbour.hr', RIDGE);
  expect((await away.ask('PUT', `workresources/${colleague._id}`, { short_name: 'Pal' })).status).toBe(200);
});

test('takes a fan of the platform for none of its staff', async () => {
  const types = await platform.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  await server.visitor.post('users?action=Register', {
    user_account: 'noor',
    f_name: 'Noor',
    l_name: 'Haddad',
    email: 'noor@example.org',
    date_of_birth: '2001-03-14',
    registeredAs: { user_type_id: types.find((type) => type.user_type_name === 'FAN')!._id },
    enterprise: { enterprise_id: 0 },
  });
  const [mail] = await mailsTo(server.dataFolder, 'noor@example.org');
  const { body } = await server.visitor.ask('PATCH', 'users?action=OtpValidation', { login_key: codeIn(mail) });
  const { _id, reset_key } = body as { _id: number; reset_key: string };
  const password = { newPassword: 'secret', confirmnewPassword: 'secret' };
  await server.visitor.ask('PATCH', `users/${_id}?action=ResetPassword`, { ...password, reset_key });
  await server.admit('noor', RIDGE, MEMBER);
  const noor = await server.signIn('noor', 0);
  const { rows } = await ridge!.list<StoredRecord & { is_canceled: boolean; end_datetime: string }>(
    'facilityreservations?type=list',
  );
  const theirs = rows.find((one) => !one.is_canceled && one.end_datetime > new Date().toISOString())!;
  expect((await noor.ask('PUT', `facilityreservations/${theirs._id}`, { notes: 'Mine now' })).status).toBe(403);
});
