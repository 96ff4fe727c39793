import { describe, expect, it } from 'vitest';
import type { Poll, PollVote } from '../../../domain/engagement/polls/poll.ts';
import type { Survey } from '../../../domain/engagement/surveys/survey.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { mailsTo } from '../../engine/testing/outbox.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, coach, athlete, member, office] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.coach'),
  server.signIn('ridge.athlete'),
  server.signIn('ridge.member'),
  server.signIn('ridge.office'),
]);
const codes = await admin.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
type Person = typeof admin;
type Options = { ID: number; NAME: string }[];

const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
const groups = await admin.get<Options>('surveys?type=groups');
const groupNamed = (name: string) => groups.find(({ NAME }) => NAME === name)!.ID;
const common = { group: [groupNamed('Basketball')], start_datetime: inDays(-1), end_datetime: inDays(1) };
const answers = (...texts: string[]) => texts.map((survey_answer) => ({ survey_answer }));
const surveyQuestionsObj = [
  { survey_question: 'Day?', multi_select_option: false, survey_answers: answers('Mon', 'Tue') },
  { survey_question: 'Drills?', must_answer: false, survey_answers: answers('Pass', 'Shoot', 'Run') },
];
const options = (...texts: string[]) => texts.map((poll_option) => ({ poll_option_id: 7, poll_option }));
const pollBody = { ...common, poll_name: 'Kit', question: 'Colour?', poll_options: options('Red', 'red') };

const newSurvey = (more = {}) =>
  coach.post<Survey>('surveys', { ...common, survey_name: 'Training', surveyQuestionsObj, ...more });
const newPoll = (more = {}) => coach.post<Poll>('polls', { ...pollBody, ...more });
const respond = (who: Person, one: Survey, ...chosen: number[][]) =>
  who.ask('PATCH', `surveys/${one._id}?action=respond`, {
    survey_questions: chosen.map((places, i) => ({
      survey_question_id: one.surveyQuestionsObj[i]!._id,
      survey_answers: places.map((place) => one.surveyQuestionsObj[i]!.survey_answers[place]),
    })),
  });
const vote = (who: Person, one: Poll, place = 0) =>
  who.ask('PATCH', `polls/${one._id}?action=vote`, { poll_option: one.poll_options[place] });
const statusOf = async (who: Person, method: string, path: string, body?: object) =>
  (await who.ask(method, path, body)).status;

it('invites nobody who has lost the page', async () => {
  const group = [groupNamed('Staff Room')];
  const invited = async () => {
    const made = [await newSurvey({ group }), await newPoll({ group })];
    const { rows } = await office.list<Notification>('notifications?type=list');
    return made.map(({ _id }) => rows.some(({ object }) => object?.object_id === _id));
  };
  expect(await invited()).toEqual([true, true]);
  const restore = await setRights(admin, 'ADMIN', { SURVEYS: false, POLL: false });
  expect(await invited()).toEqual([false, false]);
  await restore();
});

describe.each([
  [
    'surveys',
    newSurvey,
    (who: Person, one: unknown) => respond(who, one as Survey, [0]),
    'count_responses',
    'ENTERPRISE_STATUSES',
  ],
  ['polls', newPoll, (who: Person, one: unknown) => vote(who, one as Poll), 'count_votes', 'POLL_STATUSES'],
])('%s', (path, make, answer, counter, statuses) => {
  const may = async (who: Person, id: number) =>
    JSON.stringify(await who.get(`${path}/${id}?type=verify`)).includes('"data":true');

  it('take one answer per member of the groups, also of two sent at once', async () => {
    const one = await make({ [counter]: 9, tally: { 0: 9 } });
    expect([await may(member, one._id), await may(admin, one._id)]).toEqual([true, true]);
    const replies = await Promise.all([answer(member, one), answer(member, one), answer(athlete, one)]);
    expect(replies.map(({ status }) => status).sort()).toEqual([200, 200, 409]);
    expect((await answer(office, one)).status).toBe(403);
    expect(await coach.get(`${path}/${one._id}`)).toMatchObject({ [counter]: 2 });
    expect(await may(member, one._id)).toBe(false);
    expect((await answer(admin, await make({ group: [groupNamed('Alumni')] }))).status).toBe(200);
    const notMine = await admin.post(path, {
      ...pollBody,
      survey_name: 'x',
      surveyQuestionsObj,
      group: [groupNamed('Choir')],
    });
    expect([(await answer(admin, notMine)).status, (await answer(member, notMine)).status]).toEqual([403, 404]);
  });

  it('take none unless they are open, and are listed under the fitting tab', async () => {
    const [early, late, off, called] = [
      await make({ start_datetime: inDays(0.5) }),
      await make({ end_datetime: inDays(-0.5) }),
      await make({ is_enabled: false }),
      await make(),
    ];
    await coach.ask('PATCH', `${path}/${called._id}`, { is_canceled: true });
    for (const one of [early, late, off, called])
      expect((await answer(coach, one)).body).toMatchObject({ code: '1211' });
    const listed = async (tab: string) =>
      (await member.list(`${path}?tab=${tab}`)).rows
        .map(({ _id }) => _id)
        .filter((id) => id >= early._id)
        .sort();
    expect([await listed('ACTIVE'), await listed('FUTURE'), await listed('CLOSED')]).toEqual([
      [],
      [early._id],
      [late._id, called._id],
    ]);
  });

  it('invite their groups while they are enabled and active, until they are answered or deleted', async () => {
    const [active, inactive] = ['ACTIVE', 'INACTIVE'].map((name) => ({
      status: codes[statuses]!.find(({ lookup_name }) => lookup_name === name),
    }));
    const one = await make({ is_enabled: false, ...inactive });
    const told = async () =>
      (await member.list<Notification>('notifications?type=list')).rows
        .filter(({ object }) => object?.object_id === one._id)
        .map(({ _id }) => _id);
    const turn = async (change: object) => {
      expect(await statusOf(coach, 'PATCH', `${path}/${one._id}`, change)).toBe(200);
      return told();
    };
    expect(await statusOf(coach, 'PUT', `${path}/${one._id}`, { description: 'Not ready yet' })).toBe(200);
    expect(await told()).toEqual([]);
    const counts = [];
    const [on, off] = [{ is_enabled: true }, { is_enabled: false }];
    const changes = [{ ...on, ...inactive }, active, off, on, { ...off, ...inactive }, on, inactive, on, active];
    for (const change of changes) counts.push((await turn(change)).length);
    expect(counts).toEqual([0, 1, 0, 1, 0, 1, 0, 0, 1]);
    const ask = async (name: string) => {
      await coach.put(`${path}/${one._id}`, { group: [groupNamed(name)] });
      return (await told()).length;
    };
    expect([await ask('Alumni'), await ask('Basketball')]).toEqual([0, 1]);
    expect([(await answer(member, one)).status, await told()]).toEqual([200, []]);
    expect(await statusOf(coach, 'DELETE', `${path}/${one._id}`)).toBe(200);
    expect(await told()).toEqual([]);
  });

  it('mail those whom they ask only once they are switched on again', async () => {
    const [own] = (await office.list('notificationsmanager?type=list')).rows;
    const module_names = { [path]: { enable: true, email: true } };
    await office.put(`notificationsmanager/${own!._id}`, { notifications_json: { module_names } });
    const mails = (count: number) => mailsTo(server.dataFolder, 'ridge.office@example.org', count);
    const before = (await mails(0)).length;
    const [one, group] = [await make(), [groupNamed('Staff Room')]];
    await coach.put(`${path}/${one._id}`, { group, is_enabled: false });
    for (const is_enabled of [true, false, true]) await coach.ask('PATCH', `${path}/${one._id}`, { is_enabled });
    // Mails go out one by one, so those of the first are there by then.
    const next = await make({ group });
    const links = (await mails(before + 2)).slice(before).map((mail) => /\/(\d+)\/mobileview/.exec(mail)?.[1]);
    expect(links).toEqual([one, next].map(({ _id }) => String(_id)));
  });

  it('ask nobody any more once they are called off, whoever does it', async () => {
    const one = await make();
    for (const is_enabled of [false, true]) await admin.ask('PATCH', `${path}/${one._id}`, { is_enabled });
    const told = async () =>
      (await coach.list<Notification>('notifications?type=list')).rows.filter(
        ({ object }) => object?.object_id === one._id,
      ).length;
    expect(await told()).toBe(1);
    expect(await statusOf(coach, 'PATCH', `${path}/${one._id}`, { is_canceled: true })).toBe(200);
    expect(await told()).toBe(0);
  });

  it('are changed by those who run them, and edited only until the first answer', async () => {
    const one = await make();
    const at = `${path}/${one._id}`;
    const changes: [string, object][] = [
      [at, { description: 'x' }],
      [at, { is_enabled: false }],
      [at, { is_canceled: true }],
      [`${at}?action=extend`, { end_datetime: inDays(3) }],
    ];
    for (const [to, body] of changes) expect(await statusOf(member, 'PATCH', to, body)).toBe(409);
    expect(await statusOf(member, 'PATCH', at, { is_enabled: true, reason_text: 'x' })).toBe(409);
    expect(await statusOf(member, 'DELETE', at)).toBe(409);
    expect(await statusOf(coach, 'PUT', at, { end_datetime: inDays(-2) })).toBe(400);
    expect(await statusOf(coach, 'PUT', at, { description: 'Before Friday' })).toBe(200);
    await answer(member, one);
    expect(await statusOf(admin, 'PUT', at, { description: 'Later' })).toBe(409);
    expect(await statusOf(coach, 'PATCH', `${at}?action=extend`, { end_datetime: inDays(-2) })).toBe(400);
    const end_datetime = inDays(4);
    expect((await coach.ask('PATCH', `${at}?action=extend`, { end_datetime })).body).toMatchObject({ end_datetime });
    expect(await statusOf(admin, 'DELETE', at)).toBe(200);
  });
});

it('lets members address their own groups, with an organizer from among them', async () => {
  const offered = await coach.get<Options>('polls?type=groups&search=c');
  expect(offered.map(({ NAME }) => NAME)).not.toContain('Choir');
  expect(await statusOf(coach, 'POST', 'polls', { ...pollBody, group: [groupNamed('Choir')] })).toBe(403);
  const [first, second] = await coach.get<Options>(`polls?type=organizers&group_ids=${groupNamed('Basketball')}`);
  expect((await newPoll()).organizer.user_profile_id).toMatchObject({ _id: first!.ID });
  expect((await newPoll({ organizer: second!.ID })).organizer.user_profile_id).toMatchObject({ _id: second!.ID });
  const [stranger] = await office.get<Options>('polls?type=organizers&group_ids=0');
  expect(await statusOf(coach, 'POST', 'polls', { ...pollBody, organizer: stranger!.ID })).toBe(400);
});

it("offers an administrator without the groups' page a private group's name, and not its people", async () => {
  const named = (name: string, type: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name);
  const { _id } = await coach.post<{ _id: number }>('groups', {
    group_name: 'Counselling',
    privacy_type: named('PRIVATE', 'GROUP_TYPES'),
    group_status: named('ACTIVE', 'GROUP_STATUSES'),
    organizer: (await newPoll()).organizer.user_profile_id,
  });
  const offered = async () => [
    (await office.get<Options>('surveys?type=groups&search=Counselling')).length,
    (await office.get<Options>(`surveys?type=organizers&group_ids=${_id}`)).length,
  ];
  expect(await offered()).toEqual([1, 2]);
  const restore = await setRights(admin, 'ADMIN', { GROUP: false });
  expect(await offered()).toEqual([1, 1]);
  await restore();
});

it('counts a survey by question and answer, for those who run it alone', async () => {
  const one = await newSurvey();
  expect((await respond(member, one, [], [0])).status).toBe(400);
  expect((await respond(member, one, [0, 1])).status).toBe(400);
  await respond(member, one, [1], [0, 2, 2]);
  await respond(athlete, one, [1], []);
  const results = await coach.get<Survey>(`surveys/${one._id}`);
  expect(
    results.surveyQuestionsObj.map((q) => [q.questioncount, q.survey_answers.map(({ answercount }) => answercount)]),
  ).toEqual([
    [2, [0, 2]],
    [1, [1, 0, 1]],
  ]);
  expect(JSON.stringify(await member.get(`surveys/${one._id}`))).not.toMatch(/tally|answercount/);
  const seenBy = async (who: Person) => (await who.list(`surveyresponses?consultation_id=${one._id}`)).totalCount;
  expect([await seenBy(coach), await seenBy(admin), await seenBy(member)]).toEqual([2, 2, 1]);
  expect(await statusOf(coach, 'PUT', `surveys/${one._id}`, { ...results, is_deleted: true })).toBe(200);
  expect(await statusOf(admin, 'GET', `surveys/${one._id}`)).toBe(404);
});

it('refuses a choice that was reworded since the page was opened, or whose question was', async () => {
  const [survey, poll] = [await newSurvey(), await newPoll()];
  const edited = structuredClone(survey.surveyQuestionsObj);
  edited[0]!.survey_answers[0]!.survey_answer = 'Sun';
  edited[1]!.survey_question = 'Drills to drop?';
  await coach.put(`surveys/${survey._id}`, { surveyQuestionsObj: edited });
  await coach.put(`polls/${poll._id}`, { poll_options: options('Blue', 'red') });
  const asked = { poll_option: { ...poll.poll_options[1], question: 'Size?' } };
  for (const reply of [
    await respond(member, survey, [0]),
    await respond(member, survey, [1], [0]),
    await vote(member, poll),
    await member.ask('PATCH', `polls/${poll._id}?action=vote`, asked),
  ])
    expect(reply.body).toMatchObject({ code: '1212' });
  expect([(await respond(member, survey, [1])).status, (await vote(member, poll, 1)).status]).toEqual([200, 200]);
});

it('numbers the options of a poll, and shows a choice only to its voter and to who runs the poll', async () => {
  expect(await statusOf(coach, 'POST', 'polls', { ...pollBody, poll_options: options('Red', 'Red') })).toBe(400);
  const one = await newPoll();
  await vote(member, one, 1);
  // A vote is no edit of the poll.
  const counted = { tally: { 1: 1 }, count_votes: 1, updatedAt: one.updatedAt };
  expect(await athlete.get<Poll>(`polls/${one._id}`)).toMatchObject(counted);
  const votes = `pollvotes?consultation_id=${one._id}`;
  const choice = async (who: Person) => (await who.list<PollVote>(votes)).rows[0]!.poll_option?.poll_option;
  expect([await choice(member), await choice(coach), await choice(athlete)]).toEqual(['red', 'red', undefined]);
  expect(await statusOf(athlete, 'GET', `${votes}&poll_option.poll_option=red`)).toBeGreaterThanOrEqual(400);
  const alumni = await newPoll({ group: [groupNamed('Alumni')] });
  expect(await statusOf(athlete, 'GET', `pollvotes?consultation_id=${alumni._id}`)).toBe(404);
});

it("needs a text with a poll's open option, and shows it like the choice", async () => {
  const one = await newPoll({ has_open_option: true });
  const send = (who: Person, place: number, optionsText: string) =>
    statusOf(who, 'PATCH', `polls/${one._id}?action=vote`, { poll_option: one.poll_options[place], optionsText });
  expect([await send(member, 1, ' '), await send(member, 1, ' Teal '), await send(athlete, 0, 'Unasked')]).toEqual([
    400, 200, 200,
  ]);
  const texts = async (who: Person) =>
    (await who.list<PollVote>(`pollvotes?consultation_id=${one._id}`)).rows.flatMap((vote) => vote.optionsText ?? []);
  expect([await texts(coach), await texts(athlete)]).toEqual([['Teal'], []]);
});

describe('who learns of the answers of others', () => {
  const seenBy = async (who: Person, asked: Survey, ballot: Poll) => {
    const shown = async (path: string) => {
      const { status, body } = await who.ask('GET', path);
      return status === 200 ? ((body as { totalCount?: number }).totalCount ?? 'shown') : status;
    };
    return [
      await shown(`surveys/${asked._id}`),
      await shown(`surveyresponses?consultation_id=${asked._id}`),
      await shown(`polls/${ballot._id}`),
      await shown(`pollvotes?consultation_id=${ballot._id}`),
    ];
  };
  const answered = async (asked: Survey, ballot: Poll, ...people: Person[]) => {
    for (const who of people)
      expect([(await respond(who, asked, [0])).status, (await vote(who, ballot)).status]).toEqual([200, 200]);
    return [asked, ballot] as const;
  };
  const [ALL, NOTHING] = [
    ['shown', 1, 'shown', 1],
    [404, 0, 404, 404],
  ];

  it('an administrator while they may edit all; what is their own stays theirs', async () => {
    const others = await answered(await newSurvey(), await newPoll(), member);
    const group = [groupNamed('Basketball')];
    const own = await answered(
      await office.post<Survey>('surveys', { ...common, survey_name: 'Kit', surveyQuestionsObj, group }),
      await office.post<Poll>('polls', { ...pollBody, group }),
      member,
    );
    const joined = await answered(
      await newSurvey({ group: [groupNamed('Staff Room')] }),
      await newPoll({ group: [groupNamed('Staff Room')] }),
      office,
      admin,
    );
    expect([await seenBy(office, ...others), await seenBy(office, ...own)]).toEqual([ALL, ALL]);
    const edit = (isOn: boolean) =>
      setRights(admin, 'ADMIN', { 'SURVEYS/actions/edit': isOn, 'POLL/actions/edit': isOn });
    await edit(false);
    expect(await seenBy(office, ...others)).toEqual(NOTHING);
    expect(await seenBy(office, ...own)).toEqual(ALL);
    expect(await seenBy(office, ...joined)).toEqual(['shown', 1, 'shown', 2]);
    expect(JSON.stringify(await office.get(`surveys/${joined[0]._id}`))).not.toMatch(/tally|answercount/);
    const choices = (await office.list<PollVote>(`pollvotes?consultation_id=${joined[1]._id}`)).rows;
    expect(choices.filter(({ poll_option }) => poll_option)).toHaveLength(1);
    expect(JSON.stringify(await office.get(`surveys/${own[0]._id}`))).toMatch(/answercount/);
    expect(await seenBy(admin, ...others)).toEqual(ALL);
    await edit(true);
    expect(await seenBy(office, ...others)).toEqual(ALL);
  });

  it('an organizer unless they were put out of the group, or are a fan', async () => {
    const one = await answered(
      await member.post<Survey>('surveys', { ...common, survey_name: 'Lifts', surveyQuestionsObj }),
      await member.post<Poll>('polls', pollBody),
      athlete,
    );
    expect(await seenBy(member, ...one)).toEqual(ALL);
    const person = one[0].created_by!._id;
    const turn = (who: Person, currentStatus: string) =>
      who.ask('PATCH', `groups/${common.group[0]}?action=membership`, {
        currentStatus,
        user_profile: { user_profile_id: person },
      });
    for (const out of ['is_blocked', 'is_self_rejected']) {
      await turn(coach, out);
      expect(await seenBy(member, ...one), out).toEqual(NOTHING);
      if (out === 'is_self_rejected') await turn(member, 'is_requested');
      expect(await seenBy(member, ...one), out).toEqual(NOTHING);
      await turn(coach, 'is_active');
      expect(await seenBy(member, ...one), out).toEqual(ALL);
    }
    // Who leaves by themself keeps what is theirs, also if they ask or are asked to come back.
    for (const [who, status] of [
      [member, 'is_self_rejected'],
      [member, 'is_requested'],
      [coach, 'is_rejected'],
      [coach, 'is_invited'],
      [member, 'is_rejected'],
    ] as const) {
      expect((await turn(who, status)).status).toBe(200);
      expect(await seenBy(member, ...one), status).toEqual(ALL);
    }

    const open = await member.post<Survey>('surveys', {
      ...common,
      survey_name: 'Fair',
      surveyQuestionsObj,
      group: [groupNamed('All')],
    });
    const counts = async () => /answercount/.test(JSON.stringify(await member.get(`surveys/${open._id}`)));
    const turnInto = (lookup_name: string) =>
      admin.put(`userprofiles/${person}`, { user_role: { lookup_id: -1, lookup_name } });
    expect(await counts()).toBe(true);
    await turnInto('ENTERPRISE_EXTERNAL_USER');
    expect([await counts(), await seenBy(member, ...one)]).toEqual([false, [404, 403, 404, 404]]);
    await turnInto('ENTERPRISE_END_USER');
  });
});
