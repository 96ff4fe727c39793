/*
 * Drives the invitation action through a running server: a small `fairs` collection is served on
 * fresh settings, visitors sign in to it, and the mails are read back from its data folder. The
 * server, the one fair and the enterprises are shared, so the order of the tests counts. The first
 * compares a mail with the address of enterprise 1, which the second sets to null.
 */
import { afterAll, expect, it } from 'vitest';
import type { Inviting } from '../../../../domain/admin/tenants/enterprise-invitation.ts';
import type { Enterprise } from '../../../../domain/admin/tenants/enterprise.ts';
import { list, text } from '../../../../domain/records/fields.ts';
import { core } from '../../../../domain/records/record-core.ts';
import type { TenantRecord } from '../../../../domain/records/references.ts';
import { collection } from '../../../engine/records/collection.ts';
import { startServer } from '../../../engine/start-server.ts';
import { newSettings } from '../../../engine/testing/first-data.ts';
import { mailsTo } from '../../../engine/testing/outbox.ts';
import { Visitor } from '../../../engine/testing/visitor.ts';
import { inviteEnterprises } from './invite-enterprises.ts';

type Fair = TenantRecord & Inviting & { name: string };
const fair = core<Fair>({
  path: 'fairs',
  display: 'name',
  page: 'LOOKUP_TYPES',
  fields: { name: text(), invited_enterprises: list({ owned: true }) },
});
const fairs = collection(fair, { actions: { invite: inviteEnterprises(fair) } });

const settings = await newSettings({ DEMO_PASSWORD: 'secret' });
const { address, close } = await startServer(settings, [fairs as never]);
afterAll(close);
const signIn = (account: string) => new Visitor(address).signIn(account, 'secret');
const admin = await signIn('ridge.admin');
/**
 * The brackets are there to be found escaped in the mail, which names the fair by its display
 * field.
 */
const { _id } = await admin.post('fairs', { name: 'Science <fair>' });
/**
 * The flag picks the action and is spread in last, so no body can switch it off.
 */
const invite = (body: object, who = admin) =>
  who.ask('PATCH', `fairs/${_id}`, { ...body, isInviteEnterpriseAction: true });
const listed = (...ids: number[]) => ({
  invited_enterprises: ids.map((enterprise_id) => ({ enterprise_id, newlyInvited: true })),
});
const invited = async () => (await admin.get<Fair>(`fairs/${_id}`)).invited_enterprises ?? [];

it('invites a listed enterprise once, and takes nothing else from the request', async () => {
  const guest = await (await signIn('super.admin')).get<Enterprise>('enterprises/4');
  // The id that is given twice collapses into one guest, and `name` and `domainUrl` aren't among
  // the fields that the action takes.
  const body = { ...listed(4, 4), name: 'Renamed', domainUrl: 'https://elsewhere.example/' };
  expect((await invite(body)).body).toMatchObject({ name: 'Science <fair>' });
  // By now 4 is in the stored list, so this request finds no guest to write to and the count stays
  // at one mail.
  await invite(body);
  expect(await invited()).toMatchObject([{ enterprise_id: 4, is_nonregistered_enterprise: false }]);
  const mails = await mailsTo(settings.dataFolder, guest.email!);
  expect(mails).toHaveLength(1);
  expect(mails[0]).toContain('Science &lt;fair&gt;');
  expect(mails[0]).not.toContain('elsewhere');
  // The answer goes to the host's office.
  expect(mails[0]).toContain(`Reply-To: ${(await admin.get<Enterprise>('enterprises/1')).email}`);
});

it('invites an enterprise without an account by mail, and again without a second entry', async () => {
  const invitedOtherEnterprise = { enterpriseName: 'Hill School', enterpriseEmail: 'office@hill.example' };
  await invite({ invitedOtherEnterprise });
  // Without an office's address, the answer goes to the person who invites.
  await (await signIn('super.admin')).put('enterprises/1', { email: null });
  await invite({ invitedOtherEnterprise });
  // Two requests leave one entry, as the second finds the name among the earlier ones.
  expect((await invited()).filter((one) => one.is_nonregistered_enterprise)).toMatchObject([
    { enterprise: { enterprise_name: 'Hill School' } },
  ]);
  const again = (await mailsTo(settings.dataFolder, 'office@hill.example', 2))[1];
  expect(again).toContain('enterpriseregister');
  expect(again).toContain('Reply-To: ridge.admin@');
});

// The first three rows fail with 400 on whom they invite. The last two name enterprise 4, which
// the first test could invite, so there it is the caller who is refused.
it.each([
  ['the host itself', listed(1), 'ridge.admin', 400],
  ['a predefined enterprise', listed(3), 'ridge.admin', 400],
  ['no address', { invitedOtherEnterprise: { enterpriseName: 'Hill', enterpriseEmail: 'hill' } }, 'ridge.admin', 400],
  ['a member', listed(4), 'ridge.member', 403],
  ["another enterprise's administrator", listed(4), 'harbour.admin', 404],
])('refuses %s', async (_case, body, account, status) =>
  expect((await invite(body, await signIn(account))).status).toBe(status),
);
