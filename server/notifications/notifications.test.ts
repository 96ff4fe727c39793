import { afterAll, expect, it } from 'vitest';
import { LANGUAGES } from '../../domain/admin/config/languages.ts';
import { enterprise } from '../../domain/admin/tenants/enterprise.ts';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import type { NotificationSettings } from '../../domain/notifications/notification-settings.ts';
import { MEMBER_KEY, notification, type Notification } from '../../domain/notifications/notification.ts';
import { startServer } from '../engine/start-server.ts';
import { newSettings } from '../engine/testing/first-data.ts';
import { mailsTo } from '../engine/testing/outbox.ts';
import { setRights } from '../engine/testing/set-rights.ts';
import { Visitor } from '../engine/testing/visitor.ts';
import { deliveries, notify, type Delivery, type Notice } from './index.ts';

const settings = await newSettings({ DEMO_PASSWORD: 'secret' });
const running = await startServer(settings);
afterAll(() => running.close());
const { server } = running;
const visitor = new Visitor(running.address);

async function person(account: string, enterpriseId = 1) {
  const http = await visitor.signIn(account, 'secret', enterpriseId);
  const profiles = await server.read(server.itself, ({ records }) =>
    records.find(userProfile, { path: 'user_account', is: account }),
  );
  const id = profiles.find(({ enterprise }) => enterprise.enterprise_id === enterpriseId)!._id;
  return {
    http,
    id,
    find: async (text: string) => (await http.list<Notification>(`notifications?type=list&search=${text}`)).rows,
    unread: async () =>
      (await http.get<Record<string, number>>(`/assets/enterprises/${enterpriseId}/notifications/UnreadCounts.json`))[
        id
      ] ?? 0,
    async choose(module_names: object) {
      const [own] = (await http.list<NotificationSettings>('notificationsmanager?type=list')).rows;
      return (
        await http.put<NotificationSettings>(`notificationsmanager/${own!._id}`, {
          notifications_json: { module_names },
        })
      ).notifications_json!.module_names!;
    },
  };
}
const [admin, maya, arjun, emil] = await Promise.all([
  person('ridge.admin'),
  person('ridge.member'),
  person('ridge.athlete'),
  person('harbour.employee', 3),
]);

const raise = (name: string, more: Partial<Notice> = {}) =>
  server.write(server.itself, (work) =>
    notify(work, {
      to: [maya.id, arjun.id, maya.id],
      about: { page: 'EVENTS', id: 5, name },
      type: 'UPDATE',
      text: { en: '{name} has moved', hd: '{name} का समय बदल गया', sp: '{name} ha cambiado' },
      ...more,
    }),
  );

it('tells each person once, keeps their read state apart, and replaces by key', async () => {
  const [before, his] = [await maya.unread(), await arjun.unread()];
  await raise('Regatta', { once: 'moved:5' });
  await raise('Regatta', { once: 'moved:5' });
  const [hers, ...more] = await maya.find('regatta');
  expect(more).toEqual([]);
  expect(hers).toMatchObject({
    notification_message: 'Regatta has moved',
    object: { object_type: { page_display_name: 'Events' } },
  });
  expect(await maya.unread()).toBe(before + 1);

  const mark = (who: typeof maya, is_read: boolean) =>
    who.http.ask('PATCH', `notifications/${hers!._id}?action=read`, { is_read });
  await mark(maya, true);
  expect([await maya.unread(), await arjun.unread()]).toEqual([before, his + 1]);
  await mark(maya, false);
  expect(await maya.unread()).toBe(before + 1);
  expect([(await mark(arjun, true)).status, (await mark(admin, true)).status]).toEqual([404, 404]);
});

it('tells nobody who has closed the account, and each of a large crowd once', async () => {
  const [closed] = await server.read(server.itself, ({ records }) =>
    records.find(userProfile, { path: 'user_account', is: 'ben.okafor' }),
  );
  const status = { lookup_id: 1, lookup_name: 'DEACTIVATE' };
  await server.write(server.itself, ({ records }) => records.update(userProfile, closed!._id, { status }));
  const crowd = Array.from({ length: 250 }, (_, i) => -1 - i);
  await raise('Crowd', { to: [maya.id, closed!._id, ...crowd, maya.id] });
  await raise('Last', { to: [maya.id] });
  await expect.poll(() => maya.find('last has')).toHaveLength(1);
  const told = await server.read(server.itself, ({ records }) =>
    records.find(notification, { path: 'object.object_name', is: 'Crowd' }),
  );
  expect(told.map((one) => one.user_profile_id)).toEqual([maya.id]);
});

it('tells unread counts to signed-in people only, each their own', async () => {
  await raise('Regatta dinner');
  const path = 'assets/enterprises/1/notifications/UnreadCounts.json';
  expect(await maya.http.get(`/${path}`)).toEqual({ [maya.id]: await maya.unread() });
  expect((await visitor.ask('GET', `/${path}`)).status).toBe(401);
  expect((await visitor.ask('GET', `assetsdata?filepath=${path}`)).status).toBe(404);
});

it('obeys the settings in every channel, and only administrators make a module mandatory', async () => {
  const pushed: Delivery[] = [];
  deliveries.add((_work, delivery) => void pushed.push(delivery));
  const chosen = await maya.choose({ events: { enable: false, mandatory: true, email: true } });
  expect(chosen.events).toEqual({ enable: false, mandatory: false, email: false });
  expect(Object.keys(chosen)).toHaveLength(6);
  await arjun.choose({ events: { enable: true, email: true } });

  // The oldest mail is that of the concert.
  await raise('Rehearsal', { isRepeated: true });
  expect(await arjun.find('rehearsal')).toHaveLength(1);
  pushed.length = 0;
  await raise('Concert');
  expect([(await maya.find('concert')).length, (await arjun.find('concert')).length]).toEqual([0, 1]);
  expect(pushed).toMatchObject([{ profileIds: [arjun.id], route: '/events/events/5/mobileview' }]);
  const [mail] = await mailsTo(settings.dataFolder, 'ridge.athlete@example.org');
  expect(mail).toContain('Concert has moved');
  expect(mail).toContain('/events/events/5/mobileview?enterprise=1');
  expect(await mailsTo(settings.dataFolder, 'ridge.member@example.org', 0)).toEqual([]);

  await raise('Picture', { about: { page: 'POST', id: 5, name: 'Picture' } });
  expect(await maya.find('picture')).toHaveLength(1);
  await admin.choose({ events: { mandatory: true }, groups: { mandatory: true } });
  await raise('Fair');
  expect(await maya.find('fair has')).toHaveLength(1);
  expect((await maya.choose({})).events).toMatchObject({ enable: true, mandatory: true });

  // Who may send nobody anything chooses for themself alone.
  const office = await person('ridge.office');
  const restore = await setRights(admin.http, 'ADMIN', { 'NOTIFICATIONS/actions/publish': false });
  expect((await office.choose({})).events).toMatchObject({ mandatory: true });
  await restore();
});

it('speaks to people in their own language, or else in that of their enterprise', async () => {
  const pushed: Delivery[] = [];
  deliveries.add((_work, delivery) => void pushed.push(delivery));
  const speaking = (code: string) => {
    const { language_display_name: _, ...default_language } = LANGUAGES.find((one) => one.language_code === code)!;
    return { preferences: { default_language } };
  };
  await server.write(server.itself, async ({ records }) => {
    await records.update(enterprise, 1, speaking('sp'));
    await records.update(userProfile, arjun.id, speaking('hd'));
  });
  await raise('Picnic', { about: { page: 'POST', id: 5, name: 'Picnic' } });
  expect(Object.fromEntries(pushed.flatMap(({ profileIds, text }) => profileIds.map((id) => [id, text])))).toEqual({
    [maya.id]: 'Picnic ha cambiado',
    [arjun.id]: 'Picnic का समय बदल गया',
  });

  await visitor.ask('PATCH', 'users?action=ForgotPassword', { email: 'ridge.fan@example.org' });
  const [mail] = await mailsTo(settings.dataFolder, 'ridge.fan@example.org');
  expect(mail).toContain('Tu nombre de usuario es ridge.fan.');
});

it('keeps a draft to its author, and publishes, corrects and deletes it for its members', async () => {
  const [group] = await admin.http.get<{ ID: number; NAME: string }[]>('groups?type=drop&search=basketball');
  const object = { object_type: { page_name: 'GROUP' }, object_id: group!.ID, object_name: 'Forged' };
  const draft = {
    object,
    notification_message: 'Kit day starts at nine',
    notification_members: [maya.id, emil.id].map((id) => ({ [MEMBER_KEY]: id })),
    is_published: true,
    route: '//elsewhere.example',
  };
  expect(
    (await admin.http.ask('POST', 'notifications', { ...draft, object: { ...object, object_id: 1 } })).status,
  ).toBe(400);
  const stored = await admin.http.post<Notification>('notifications', draft);
  expect(stored).toMatchObject({ notification_status: 'DRAFT', object: { object_name: 'Basketball' } });
  expect(stored.route).toBeUndefined();
  expect(await maya.find('kit day')).toEqual([]);

  for (const _twice of [1, 2]) await admin.http.ask('PATCH', `notifications/${stored._id}?action=publish`, {});
  await admin.http.put(`notifications/${stored._id}`, { notification_message: 'Kit day starts at ten' });
  expect(await maya.find('kit day')).toMatchObject([{ notification_message: 'Kit day starts at ten' }]);
  expect(await emil.find('kit day')).toEqual([]);
  await admin.http.remove(`notifications/${stored._id}`);
  expect(await maya.find('kit day')).toEqual([]);
});

it('files a live event under events, obeys the tournament row, and mails the message without markup', async () => {
  const [event] = await admin.http.get<{ ID: number }[]>('liveevents?type=drop');
  const coach = await person('ridge.coach');
  await coach.choose({ tournamentevents: { enable: true, email: true } });
  const stored = await admin.http.post<Notification>('notifications', {
    object: { object_type: { page_name: 'LIVE_EVENTS' }, object_id: event!.ID },
    notification_message: 'Bring <b>boots</b> &amp; ask &lt;zoe@example.org&gt;',
    notification_members: [{ [MEMBER_KEY]: coach.id }],
  });
  expect(stored).toMatchObject({
    object: { object_type: { page_name: 'EVENTS' } },
    member_names: [expect.any(String)],
  });
  await admin.http.ask('PATCH', `notifications/${stored._id}?action=publish`, {});
  const [mail] = await mailsTo(settings.dataFolder, 'ridge.coach@example.org');
  expect(mail).toContain('Bring boots & ask <zoe@example.org>');
});

it('is raised by a tag and by a comment, and taken back with the post', async () => {
  const [group] = await maya.http.get<{ ID: number }[]>('groups?type=drop&search=basketball');
  const { _id } = await maya.http.post('posts', {
    post_text: 'Zigzag drills tonight',
    groups: [{ group_id: group!.ID }],
    tagged_users: [{ user_profile_id: arjun.id }],
    is_published: true,
  });
  const comment = await arjun.http.post('postcomments', { post_id: _id, post_comment: 'I will be there' });
  const types = async () =>
    [await arjun.find('zigzag'), await maya.find('zigzag')].flat().map((one) => one.notification_type!.lookup_name);
  expect(await types()).toEqual(['MENTION', 'COMMENT']);
  await maya.http.post('postcomments', { post_id: _id, post_comment: 'Me too', parent_comment_id: comment._id });
  expect(await types()).toEqual(['COMMENT', 'MENTION', 'COMMENT']);
  const coach = await person('ridge.coach');
  const later = await coach.http.post('postcomments', { post_id: _id, post_comment: 'So will I' });
  const commented = async () => (await maya.find('zigzag')).map((one) => one.notification_message);
  expect(await commented()).toEqual(['Clara Bennett commented on your post']);
  await coach.http.remove(`postcomments/${later._id}`);
  expect(await commented()).toEqual(['Arjun Nair commented on your post']);
  const own = await maya.http.post('postcomments', { post_id: _id, post_comment: 'At six' });
  await coach.http.post('postcomments', { post_id: _id, post_comment: 'Fine', parent_comment_id: own._id });
  await arjun.http.remove(`postcomments/${comment._id}`);
  expect(await commented()).toEqual(['Clara Bennett replied to your comment']);
  await maya.http.remove(`postcomments/${own._id}`);
  expect(await types()).toEqual(['MENTION']);
  await maya.http.remove(`posts/${_id}`);
  expect(await types()).toEqual([]);
});
