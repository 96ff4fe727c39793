import { expect, it } from 'vitest';
import type { Faq } from '../../../domain/engagement/faqs/faq.ts';
import type { Feedback } from '../../../domain/engagement/feedback/feedback.ts';
import type { FunFact } from '../../../domain/engagement/fun-facts/fun-fact.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, other] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('ridge.athlete'),
]);

it('lets its author reword feedback while it is open, and staff follow it up until it is closed', async () => {
  const samples = (await admin.list<Feedback>('feedback')).rows;
  const status = (name: string) => samples.find((one) => one.feedback_status.lookup_name === name)!.feedback_status;
  const { object, feedback_type } = samples.find((one) => one.object.object_name === 'Basketball')!;
  const made = await member.post<Feedback>('feedback/', {
    object: { ...object, object_name: 'Forged' },
    feedback_type,
    feedback_date: '05-Mar-2027',
    feedback_message_title: 'Nets',
    feedback_message: 'Torn',
    feedback_status: status('CLOSED'),
  });
  const at = `feedback/${made._id}`;
  expect(made).toMatchObject({ object: { object_name: 'Basketball' }, feedback_status: { lookup_name: 'OPEN' } });
  expect((await other.ask('GET', at)).status).toBe(404);

  expect(await member.put(at, { feedback_message: 'Both torn', feedback_status: status('CLOSED') })).toMatchObject({
    feedback_message: 'Both torn',
    feedback_status: { lookup_name: 'OPEN' },
    actions: [],
  });
  await admin.put(at, { action_taken: 'Ordered', feedback_status: status('IN_PROGRESS'), feedback_message: 'Fine' });
  expect((await member.ask('PUT', at, { feedback_message: 'Again' })).status).toBe(409);
  const closed = await admin.put<Feedback>(at, {
    action_taken: 'Fitted',
    actions: [],
    feedback_status: status('CLOSED'),
  });
  expect(closed).toMatchObject({
    feedback_message: 'Both torn',
    actions: [{ action_taken: 'Ordered', action_taken_by: { f_name: 'Rita' } }, { action_taken: 'Fitted' }],
  });
  expect((await admin.ask('PUT', at, { action_taken: 'More' })).status).toBe(409);
});

it('is read by administrators who may edit it, and by its author', async () => {
  const office = await server.signIn('ridge.office');
  const { object, feedback_type } = (await admin.list<Feedback>('feedback')).rows[0]!;
  const body = { object, feedback_type, feedback_message_title: 'Coach', feedback_message: 'He shouts' };
  const [others, own] = [await member.post<Feedback>('feedback', body), await office.post<Feedback>('feedback', body)];
  const seen = async () =>
    Promise.all([others, own].map(async ({ _id }) => (await office.ask('GET', `feedback/${_id}`)).status));
  expect(await seen()).toEqual([200, 200]);
  await setRights(admin, 'ADMIN', { 'FEEDBACK/actions/edit': false });
  expect(await seen()).toEqual([404, 200]);
  await setRights(admin, 'ADMIN', { 'FEEDBACK/actions/edit': true });
  expect(await seen()).toEqual([200, 200]);
});

it('takes feedback about a message only from somebody who can read it', async () => {
  const [message] = await member.get<{ ID: number; NAME: string }[]>('conversationmessages?type=drop');
  const { feedback_type } = (await member.list<Feedback>('feedback')).rows[0]!;
  const object = { object_type: { page_name: 'MESSAGES' }, object_id: message!.ID };
  const body = { object, feedback_type, feedback_message_title: 'Tone', feedback_message: 'Unkind' };
  expect((await member.post<Feedback>('feedback', body)).object.object_name).toBe(message!.NAME.slice(0, 200));
  expect((await (await server.signIn('harbour.admin')).ask('POST', 'feedback', body)).status).toBe(400);
});

it('trims a FAQ, keeps its page, and hides a disabled one from readers', async () => {
  const [first, ...rest] = (await admin.list<Faq>('faqs')).rows;
  const { application, module } = first!;
  const made = await admin.post<Faq>('faqs/', { application, module, question_statement: ' Why? ', answer: ' So. ' });
  const changed = await admin.put(`faqs/${made._id}`, { module: rest.at(-1)!.module, is_enabled: false });
  expect(changed).toMatchObject({ question_statement: 'Why?', answer: 'So.', module });
  expect((await member.ask('GET', `faqs/${made._id}`)).status).toBe(404);
});

it('derives the duration of a fun fact, and shows the fact to readers within its window', async () => {
  const inMinutes = (minutes: number, from = start) => new Date(from + minutes * 60_000).toISOString();
  const start = Date.now() - 3_600_000;
  const made = await admin.post<FunFact>('funfacts/', {
    funfact: 'Owls',
    display_start_datetime: inMinutes(0),
    display_end_datetime: inMinutes(5),
  });
  const at = `funfacts/${made._id}`;
  expect([made.duration, (await member.ask('GET', at)).status]).toEqual(['00 days 00 hours 05 minutes', 404]);
  await admin.put(at, { display_end_datetime: inMinutes(3 * 1440 + 250) });
  expect(await member.get(at)).toMatchObject({ funfact: 'Owls', days: '03', hours: '04', minutes: '10' });
  expect((await admin.ask('PUT', at, { display_end_datetime: inMinutes(-1) })).status).toBe(400);
});
