/*
 * Runs the registration of an organisation against a real test server, from a visitor's
 * application through the administrator's decision to the enterprise made from it. The tests share
 * one server and its records. The first adds a registration of its own, while the second and third
 * rely on seeded ones, such as Oakfield, which is approved, and Summit, which is not.
 */
import { expect, it } from 'vitest';
import type { EnterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const { visitor } = server;
const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg"><rect width="1" height="1"/></svg>';
const phone_country_code = { lookup_id: 1, lookup_name: '+91-INDIA' };
const contact = {
  fname: 'Lena',
  lname: 'Ford',
  email: 'lena@hill.example.org',
  phone_country_code,
  phone: '2025550111',
  phone_extn: '',
};
/**
 * A complete application. The last test blanks one part of it at a time, so everything else here
 * must be acceptable, or a refusal would prove nothing about that part.
 */
const school = {
  enterprise_name: 'Hill School',
  short_name: 'Hill',
  address: {
    address_line1: '1 Hill',
    city: 'Hull',
    country: { lookup_id: 1, lookup_name: 'INDIA' },
    ZIP: '1',
    email: 'office@hill.example.org',
    phone_country_code,
    phone: '2025550110',
  },
  registrant: { ...contact, relationship: { lookup_id: 1, lookup_name: 'EMPLOYEE' } },
  contact_details: contact,
  is_active: true,
};

it('takes a school’s registration with its picture from anybody, and decides it once', async () => {
  // Two things an applicant must not get through: an approval of their own and a field that
  // registrations don't declare. The checks below find the first turned to false and the second
  // gone.
  const sent = { ...school, is_active: true, likes: 9000 };
  const form = visitor.form(['EnterpriseRegistrationsData', sent], ['enterpriseImage', 'logo.svg', PICTURE]);
  const { _id } = await visitor.post('enterpriseregistrations?action=Apply', form);
  const [admin, member] = [await server.signIn('super.admin'), await server.signIn('ridge.admin')];
  const pending = 'enterpriseregistrations?type=list&is_active=false&is_rejected=false';
  const [first] = (await admin.list<EnterpriseRegistration>(pending)).rows;
  expect(first).toMatchObject({ _id, enterprise_name: 'Hill School', is_active: false });
  expect(first).not.toHaveProperty('likes');
  // The visitor can fetch the stored picture although the registration itself stays closed to
  // them.
  expect((await visitor.ask('GET', `/${first!.enterprise_icon_file_path}/${first!.enterprise_icon}`)).status).toBe(200);

  // Counts the notifications about this school: one while it waits for a decision, none once it is
  // decided.
  const waits = async () => (await admin.list('notifications?type=list&search=hill school')).rows.length;
  expect(await waits()).toBe(1);
  const decide = (who: typeof admin, body: object) => who.ask('PATCH', `enterpriseregistrations/${_id}`, body);
  // Both the list and the single record are tried: 401 for someone not signed in, 403 for a member
  // without the right.
  for (const path of [pending, `enterpriseregistrations/${_id}`]) {
    expect((await visitor.ask('GET', path)).status).toBe(401);
    expect((await member.ask('GET', path)).status).toBe(403);
  }
  expect((await decide(member, { is_active: true })).status).toBe(403);
  expect((await decide(admin, { enterprise_name: 'Other' })).status).toBe(403);
  // Approving and rejecting in one request contradict each other.
  expect((await decide(admin, { is_active: true, is_rejected: true })).status).toBe(400);
  // Two opposite decisions at the same moment. Either may win, so the statuses are sorted before
  // they are compared, and the loser gets 409.
  const answers = await Promise.all([
    decide(admin, { is_active: true, enterprise_name: 'Other' }),
    decide(admin, { is_rejected: true }),
  ]);
  expect(answers.map((answer) => answer.status).sort()).toEqual([200, 409]);
  const decided = await admin.get<EnterpriseRegistration>(`enterpriseregistrations/${_id}`);
  // Exactly one of the two flags is set, whichever decision won.
  expect(decided.is_active).not.toBe(decided.is_rejected);
  // The new name sent along with the approval must not have been taken over.
  expect([decided.enterprise_name, await waits()]).toEqual(['Hill School', 0]);
});

it('starts with registrations in every state', async () => {
  const admin = await server.signIn('sub.admin');
  for (const state of ['is_active=false&is_rejected=false', 'is_active=true', 'is_rejected=true'])
    expect((await admin.list(`enterpriseregistrations?type=list&${state}`)).rows.length).toBeGreaterThan(0);
});

it('makes one enterprise of an approved registration, which then waits for its administrator', async () => {
  const admin = await server.signIn('super.admin');
  const path = 'enterpriseregistrations';
  const [approved] = (await admin.list<EnterpriseRegistration>(`${path}?type=list&search=Oakfield`)).rows;
  const [waiting] = (await admin.list<EnterpriseRegistration>(`${path}?type=list&search=Summit`)).rows;
  const make = ({ _id, enterprise_type }: EnterpriseRegistration, name: string) =>
    admin.ask('POST', 'enterprises', {
      enterprise_name: name,
      short_name: name,
      enterprise_type,
      registration_id: _id,
    });
  expect((await make(waiting!, 'Summit')).status).toBe(400);
  // The second request starts after the first has been answered, so it meets a registration that
  // has its enterprise already.
  const [first, second] = [await make(approved!, 'Oakfield'), await make(approved!, 'Oakfield II')];
  expect([first.status, second.status]).toEqual([200, 409]);
  // Nobody has been made administrator of Oakfield yet, so the computed flag is true.
  expect(await admin.get(`${path}/${approved!._id}`)).toMatchObject({
    made_enterprise: { short_name: 'Oakfield' },
    awaits_administrator: true,
  });
});

it('refuses registrations without what a decision needs', async () => {
  for (const part of ['enterprise_name', 'address', 'registrant', 'contact_details'])
    expect((await visitor.ask('POST', 'enterpriseregistrations?action=Apply', { ...school, [part]: '' })).status).toBe(
      400,
    );
  // The name ends in .png but the content is plain text, so a fitting name alone must not be
  // enough.
  const form = visitor.form(['EnterpriseRegistrationsData', school], ['enterpriseImage', 'logo.png', 'not a picture']);
  expect((await visitor.ask('POST', 'enterpriseregistrations?action=Apply', form)).status).toBe(400);
});
