import { describe, expect, it } from 'vitest';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { WorkAppraisalScore, WorkAppraisalTemplate } from '../../../domain/work/appraisals/appraisal-template.ts';
import type {
  AppraisalElementRating,
  WorkAppraisal,
  WorkAppraisalPL,
} from '../../../domain/work/appraisals/appraisal.ts';
import type { WorkSkillTemplate } from '../../../domain/work/appraisals/skill-template.ts';
import type { WorkSkill } from '../../../domain/work/appraisals/work-skill.ts';
import type { EffortLog } from '../../../domain/work/projects/efforts/effort-log.ts';
import type { WorkProject } from '../../../domain/work/projects/work-project.ts';
import type { WorkAbsence } from '../../../domain/work/workforce/absences/work-absence.ts';
import { midnightOf } from '../../../domain/work/workforce/time-record.ts';
import type { WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { readWorkbook, writeWorkbook } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [emil, supervisor, head, admin, hr, colleague, leader] = await Promise.all([
  server.signIn('harbour.employee'),
  server.signIn('harbour.supervisor'),
  server.signIn('harbour.head'),
  server.signIn('harbour.admin'),
  server.signIn('harbour.hr'),
  server.signIn('demo.user', 3),
  server.signIn('ingrid.solberg'),
]);
const staff = await admin.get<{ ID: number; NAME: string }[]>('workresources?type=drop');
const idOf = (name: string) => staff.find(({ NAME }) => NAME.startsWith(name))!.ID;
const assigned = (...names: string[]) => names.map((name) => ({ work_resource_id: idOf(name), is_enabled: true }));
const day = (days: number) => midnightOf(new Date().toISOString(), days);

describe('an appraisal', async () => {
  const [sample] = (await admin.list<WorkAppraisalTemplate>('workappraisaltemplates?type=list')).rows;
  let made = 0;
  const newTemplate = (more: object) =>
    admin.post<WorkAppraisalTemplate>('workappraisaltemplates', { ...sample, template_num: `T-${++made}`, ...more });
  const change = ({ _id }: WorkAppraisalTemplate, changes: object) =>
    admin.put(`workappraisaltemplates/${_id}`, changes);
  const ofTemplate = ({ _id }: WorkAppraisalTemplate) => `appraisal_template_name.template_id=${_id}`;
  const appraisalsOf = async (template: WorkAppraisalTemplate, who = admin) =>
    (await who.list<WorkAppraisal>(`workappraisals?type=list&sort=_id$1&${ofTemplate(template)}`)).rows;
  const read = (who: Visitor, id: number) => who.get<WorkAppraisal>(`workappraisals/${id}`);
  const partsOf = async (who: Visitor, id: number) =>
    (await who.list<WorkAppraisalPL>(`workappraisalspl?type=list&work_appraisals_core_id=${id}`)).rows;
  const filled = (rows: AppraisalElementRating[], element_value: string, place = 1) =>
    rows.map((row) => ({ ...row, element_value, rating_value: row.rating_options![place] }));
  async function rate(who: Visitor, id: number, level: string, text = level, place = 1) {
    const appraisal_elements = filled((await read(admin, id)).appraisal_elements, text, place);
    return (await who.ask('PATCH', `workappraisals/${id}?action=rate`, { level, appraisal_elements })).status;
  }
  const confirm = async (who: Visitor, id: number, step: string) =>
    (await who.ask('PATCH', `workappraisals/${id}?action=confirm`, { step })).status;
  async function report(who: Visitor, template: WorkAppraisalTemplate, tracker: boolean, language = 'en') {
    const asked = `workappraisals?type=appraisalreport&tracker=${tracker}&language=${language}&${ofTemplate(template)}`;
    const { fileName } = await who.get<{ fileName: string }>(asked);
    const file = await fetch(new URL(`static/${fileName}`, server.address), { headers: { token: who.token! } });
    return (await readWorkbook(Buffer.from(await file.arrayBuffer()))).rows;
  }

  it('goes from the employee to the committee, each rater writing and getting only what is theirs', async () => {
    const template = await newTemplate({ assigned_resources: assigned('Emil'), effective_start_date: day(-90) });
    const [{ _id: id }] = (await appraisalsOf(template)) as [WorkAppraisal];
    const leadersOf = (found: WorkAppraisalPL[]) => found.map((part) => part.project_leaders[0]!.work_resource_name);
    expect(leadersOf(await partsOf(leader, id))).toEqual(['Ingrid Solberg', 'Nadia Brandt']);
    const { may, absence_log_details } = await read(leader, id);
    expect([may!.see, absence_log_details]).toEqual([['SELF', 'PROJECT_LEADER'], undefined]);
    const [fleet] = (await admin.list<WorkProject>('workprojects?type=list&search=Fleet')).rows;
    await admin.put(`workprojects/${fleet!._id}`, {
      project_leaders: [{ work_resource_id: idOf('Stefan'), start_date: day(-100) }],
    });
    const parts = await partsOf(emil, id);
    expect(leadersOf(parts)).toEqual(['Stefan Vogel', 'Nadia Brandt']);
    expect(await appraisalsOf(template, leader)).toEqual([]);
    const ratePart = async (who: Visitor, { _id, appraisal_elements }: WorkAppraisalPL) => {
      const body = { appraisal_elements: filled(appraisal_elements, 'PL'), completed_date: day(0) };
      return (await who.ask('PUT', `workappraisalspl/${_id}`, body)).status;
    };
    const confirmPart = async (who: Visitor, { _id }: WorkAppraisalPL) =>
      (await who.ask('PATCH', `workappraisalspl/${_id}?action=confirm`, {})).status;

    expect(await appraisalsOf(template, colleague)).toEqual([]);
    for (const path of [`workappraisals/${id}`, `workappraisalspl/${parts[0]!._id}`])
      expect((await colleague.ask('GET', path)).status).toBe(404);
    expect((await admin.ask('PUT', `workappraisals/${id}`, { appraisal_self_completed_date: day(0) })).status).toBe(
      403,
    );
    expect([await rate(admin, id, 'SELF'), await confirm(supervisor, id, 'SELF_DONE')]).toEqual([403, 403]);
    expect([await rate(supervisor, id, 'SUPERVISOR'), await ratePart(supervisor, parts[0]!)]).toEqual([409, 409]);
    // A mandatory row is unrated; an end of the scale is unexplained.
    expect([await confirm(emil, id, 'SELF_DONE'), await rate(emil, id, 'SELF', '', 0)]).toEqual([409, 409]);
    expect([await rate(emil, id, 'SELF'), await confirm(emil, id, 'SELF_DONE')]).toEqual([200, 200]);
    expect([await rate(emil, id, 'SELF'), await confirm(emil, id, 'SELF_DONE')]).toEqual([409, 409]);

    expect([await ratePart(head, parts[0]!), await confirmPart(emil, parts[0]!)]).toEqual([403, 403]);
    expect([await ratePart(supervisor, parts[0]!), await ratePart(head, parts[1]!)]).toEqual([200, 200]);
    expect(await rate(supervisor, id, 'SUPERVISOR')).toBe(409);
    expect((await report(admin, template, true))[0]!.slice(3, 5)).toEqual([
      'With the project leaders',
      'Stefan Vogel, Nadia Brandt',
    ]);
    expect((await report(admin, template, true, 'sp'))[0]!.slice(3, 6)).toEqual([
      'Con los jefes de proyecto',
      'Stefan Vogel, Nadia Brandt',
      'Sí',
    ]);
    expect(await Promise.all([confirmPart(supervisor, parts[0]!), confirmPart(head, parts[1]!)])).toEqual([200, 200]);

    for (const [who, level, step] of [
      [supervisor, 'SUPERVISOR', 'SUPERVISOR_DONE'],
      [head, 'BU_HEAD', 'DEPARTMENT_HEAD_DONE'],
      [admin, 'APPRAISAL_COMMITTEE', 'AC_DONE'],
    ] as const) {
      expect((await read(who, id)).may!.rate).toBe(level);
      expect([await rate(who, id, level), await confirm(who, id, step)]).toEqual([200, 200]);
      expect((await read(who, id)).status.lookup_name).toBe(step);
    }

    const texts = async (who: Visitor) => [
      ...new Set((await read(who, id)).appraisal_elements.map((row) => row.element_value)),
    ];
    const all = ['SELF', 'SUPERVISOR', 'BU_HEAD', 'APPRAISAL_COMMITTEE'];
    expect(await Promise.all([emil, supervisor, head, admin, hr].map(texts))).toEqual(
      [1, 2, 3, 4, 4].map((count) => all.slice(0, count)),
    );
    expect((await appraisalsOf(template, emil))[0]!.appraisal_elements).toEqual([]);
    for (const path of ['appraisal_elements.element_value', '0.appraisal_elements.element_value']) {
      expect((await emil.ask('GET', `workappraisals?type=list&${path}=BU_HEAD`)).status).toBe(400);
      expect((await emil.ask('GET', `queryvalues?tablename=workappraisals&column=${path}`)).status).toBe(409);
    }
    // Second on each scale: 2 of 5 points, 4 of 5 grades, 2 of 3 for "partly met". The employee's score is lowered by 5.
    const scores = [51.67, 40, 62.22, 80, 80, 63.83];
    expect((await report(admin, template, false))[0]!.slice(4)).toEqual(scores);
    // Whoever keeps the templates may have been appraised by them.
    await change(template, {
      rating_adjustment_factors: [],
      rating_weightage_factors: template.rating_weightage_factors.slice(0, 1),
    });
    // So may whoever keeps the scales. The samples were confirmed before they were given any, as in earlier versions.
    const samples = await report(admin, sample!, false);
    const [{ _id: worst }] = (
      await admin.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=GRADES&lookup_name=POOR')
    ).rows as [LookupCode];
    await admin.put(`lookupcodes/${worst}`, { end_date: day(-1) });
    expect((await report(admin, template, false))[0]!.slice(4)).toEqual(scores);
    expect((await report(emil, template, false))[0]!.slice(4)).toEqual([51.67, 40]);
    expect(await report(admin, sample!, false)).toEqual(samples);
    await admin.put(`lookupcodes/${worst}`, { end_date: day(900) });
  });

  it('sums up the hours, absences and weekends of its period', async () => {
    const [from, to] = [day(-62), day(-1)];
    const period = { effective_start_date: from, effective_end_date: to };
    const [made] = await appraisalsOf(await newTemplate({ assigned_resources: assigned('Emil'), ...period }));
    const { effort_log_details, absence_log_details, weekend_details, coverage_days } = await read(emil, made!._id);
    const own = `type=list&work_resource.work_resource_id=${idOf('Emil')}`;
    const logs = (await emil.list<EffortLog>(`workeffortlogs?${own}`)).rows;
    const counted = logs.filter(({ status }) => ['SUBMITTED', 'APPROVED'].includes(status.lookup_name));
    const sum = (values: number[]) => values.reduce((a, b) => a + b, 0);
    expect(counted.length).toBeLessThan(logs.length);
    expect([sum(effort_log_details!.map(({ bh }) => bh)), sum(effort_log_details!.map(({ th }) => th))]).toEqual([
      sum(counted.map((log) => log.project_hours_b)),
      sum(counted.map((log) => log.project_hours_tot)),
    ]);
    const absences = (await emil.list<WorkAbsence>(`workabsences?${own}&status.lookup_name=APPROVED`)).rows;
    expect(sum(absence_log_details!.map((line) => line.absence_count))).toBe(
      absences.filter((one) => one.from_date <= to && one.to_date >= from).length,
    );
    const weekdays = Array.from({ length: 62 }, (_, back) => new Date(day(-1 - back)).getUTCDay());
    expect([coverage_days, ...weekend_details!.map((line) => line.weekend_count)]).toEqual([
      62,
      ...[6, 0].map((weekday) => weekdays.filter((one) => one === weekday).length),
    ]);
  });

  it('follows its template without losing answers or reopening confirmed steps', async () => {
    const withoutLeaders = sample!.appraisal_elements.filter(({ level }) => level.lookup_name !== 'PROJECT_LEADER');
    const people = assigned('Emil', 'Dev', 'Marco');
    const template = await newTemplate({ assigned_resources: people, appraisal_elements: withoutLeaders });
    const found = await appraisalsOf(template);
    const [ofEmil, ofDev] = people.map(
      (line) => found.find((one) => one.work_resource.work_resource_id === line.work_resource_id)!._id,
    ) as [number, number];
    await rate(colleague, ofDev, 'SELF');
    await rate(emil, ofEmil, 'SELF');
    await confirm(emil, ofEmil, 'SELF_DONE');
    expect((await read(supervisor, ofEmil)).may!.rate).toBe('SUPERVISOR');

    await change(template, {
      assigned_resources: assigned('Emil'),
      appraisal_elements: withoutLeaders.slice(1),
      template_num: 'X',
    });
    const states = (await appraisalsOf(template)).map((one) => [one._id, one.is_enabled]);
    expect(Object.fromEntries(states)).toEqual({ [ofEmil]: true, [ofDev]: false });
    expect(await rate(colleague, ofDev, 'SELF')).toBe(409);
    const scores = await admin.list<WorkAppraisalScore>(`workappraisalscore?type=list&${ofTemplate(template)}`);
    expect(scores.rows).toMatchObject([{ work_resource: { work_resource_name: 'Emil Torres' } }]);

    expect(await change(template, { assigned_resources: people })).toMatchObject({
      template_num: template.template_num,
    });
    const answers = async (who: Visitor, id: number) =>
      (await read(who, id)).appraisal_elements.map((row) => row.element_value);
    expect([await answers(emil, ofEmil), await answers(colleague, ofDev)]).toEqual([
      Array(4).fill('SELF'),
      Array(3).fill('SELF'),
    ]);
  });

  it('passes an open step to a new supervisor, and waits while the employee has no profile', async () => {
    const [{ _id: id }] = (await supervisor.list<WorkAppraisal>('workappraisals?type=list&sort=_id$1&search=Marco'))
      .rows as [WorkAppraisal];
    const path = `workresources/${idOf('Marco')}`;
    const [line] = (await admin.get<WorkResource>(path)).employment_profile;
    await admin.put(path, { employment_profile: [{ ...line, is_enabled: false }] });
    expect((await read(supervisor, id)).may!.rate).toBe('SUPERVISOR');

    await admin.put(path, { employment_profile: [{ ...line, supervisor: { work_resource_id: idOf('Dev') } }] });
    expect((await read(colleague, id)).may).toEqual({
      see: ['SELF', 'PROJECT_LEADER', 'SUPERVISOR'],
      rate: 'SUPERVISOR',
    });
    expect([await rate(supervisor, id, 'SUPERVISOR'), await rate(colleague, id, 'SUPERVISOR')]).toEqual([403, 200]);
  });

  it("asks the next leader for what a project's only one hasn't confirmed, and keeps what is written", async () => {
    const [fleet] = (await admin.list<WorkProject>('workprojects?type=list&search=Fleet')).rows;
    // All but Ingrid begin after this period.
    const period = { effective_start_date: day(-90), effective_end_date: day(-10) };
    const lead = (...names: string[]) =>
      admin.put(`workprojects/${fleet!._id}`, {
        project_leaders: names.map((name) => ({
          work_resource_id: idOf(name),
          start_date: day(name === 'Ingrid' ? -100 : 0),
        })),
      });
    await lead('Ingrid');
    const started = async () => {
      const template = await newTemplate({ assigned_resources: assigned('Emil'), ...period });
      const [{ _id }] = (await appraisalsOf(template)) as [WorkAppraisal];
      expect(await rate(emil, _id, 'SELF')).toBe(200);
      return [template, _id] as const;
    };
    const [[template, id], [other, unwritten], [, unasked]] = [await started(), await started(), await started()];
    for (const one of [id, unwritten]) expect(await confirm(emil, one, 'SELF_DONE')).toBe(200);
    const ofFleet = async (of: number) =>
      (await partsOf(admin, of)).find(({ work_project }) => work_project.project_id === fleet!._id)!;
    const { _id: partId, appraisal_elements } = await ofFleet(id);
    await leader.put(`workappraisalspl/${partId}`, { appraisal_elements: filled(appraisal_elements, 'Kept') });
    const waitFor = async () => {
      const parts = [await ofFleet(id), await ofFleet(unwritten)];
      return parts.map((part) => [
        part.project_leaders[0]!.work_resource_name,
        part.appraisal_elements[0]!.element_value,
      ]);
    };
    const both = (name: string) => [
      [name, 'Kept'],
      [name, undefined],
    ];
    for (const names of [[], ['Emil'], ['Ingrid', 'Stefan']]) {
      await lead(...names);
      // Saving the template follows the projects as they are now.
      for (const one of [template, other]) await change(one, { description: `Led by ${names.join()}` });
      expect(await waitFor()).toEqual(both('Ingrid Solberg'));
    }
    await admin.put(`workresources/${idOf('Ingrid')}`, { is_enabled: false });
    expect(await waitFor()).toEqual(both('Stefan Vogel'));
    // Nor is it lost once nobody finds a task of the employee's there.
    await change(template, { effective_start_date: day(-9000), effective_end_date: day(-8999) });
    expect(await waitFor()).toEqual(both('Stefan Vogel'));
    expect((await supervisor.ask('PATCH', `workappraisalspl/${partId}?action=confirm`, {})).status).toBe(200);

    expect((await ofFleet(unasked)).project_leaders[0]!.work_resource_name).toBe('Stefan Vogel');
    await lead();
    expect(await confirm(emil, unasked, 'SELF_DONE')).toBe(200);
    expect(await ofFleet(unasked)).toBeUndefined();
  });

  it('keeps ratings whose code has expired, and asks for none where a scale has no codes', async () => {
    const [points] = (await admin.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=POINTS')).rows;
    const [type] = (
      await admin.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=WORK_APPRAISAL_RATING_TYPES')
    ).rows;
    const stars = await admin.post<LookupCode>('lookupcodes', {
      lookupType: type!.lookupType,
      lookup_display_name: 'Stars',
    });
    const rows = sample!.appraisal_elements.filter(({ level }) => level.lookup_name === 'SELF');
    const rated = rows.find(({ rating_type }) => rating_type.lookup_name === 'POINTS')!;
    const other = rows.find((row) => row !== rated)!;
    const rating_type = { lookup_id: stars._id, lookup_name: stars.lookup_name };
    const appraisal_elements = [
      { ...rated, is_mandatory: true },
      { ...other, rating_type, is_mandatory: true },
    ];
    const template = await newTemplate({ assigned_resources: assigned('Emil', 'Dev'), appraisal_elements });
    const of = async (who: Visitor) => (await appraisalsOf(template, who))[0]!._id;
    const [ofEmil, ofDev] = [await of(emil), await of(colleague)];
    const scale = async (who: Visitor, id: number) =>
      (await read(who, id)).appraisal_elements
        .find((row) => row.rating_type.lookup_name === 'POINTS')!
        .rating_options!.map(({ lookup_name }) => lookup_name);
    const place = (await scale(emil, ofEmil)).indexOf(points!.lookup_name);
    expect(await rate(emil, ofEmil, 'SELF', 'Well done', place)).toBe(200);

    await admin.put(`lookupcodes/${points!._id}`, { end_date: day(-1) });
    expect(await scale(emil, ofEmil)).toContain(points!.lookup_name);
    expect(await scale(colleague, ofDev)).not.toContain(points!.lookup_name);
    expect([await confirm(colleague, ofDev, 'SELF_DONE'), await confirm(emil, ofEmil, 'SELF_DONE')]).toEqual([
      409, 200,
    ]);
    const [score] = (await report(emil, template, false)).filter(([name]) => name === 'Emil Torres');
    expect(score![4]).toBe(Number(points!.lookup_name) * 20 - 5);
    await admin.put(`lookupcodes/${points!._id}`, { end_date: day(900) });
  });

  it('is refused a template with a reversed period or a doubled line', async () => {
    const [row] = sample!.appraisal_elements;
    const statusOf = async (changes: object) =>
      (await admin.ask('PUT', `workappraisaltemplates/${sample!._id}`, changes)).status;
    expect(await statusOf({ effective_end_date: day(-999) })).toBe(400);
    expect(await statusOf({ appraisal_elements: [row, { ...row, sequence: 9 }] })).toBe(409);
    expect(await statusOf({ assigned_resources: assigned('Emil', 'Emil') })).toBe(409);
  });
});

it('keeps the ratings of three people who rate skills at the same time', async () => {
  const [sample] = (await admin.list<WorkSkillTemplate>('workskilltemplates?type=list')).rows;
  const body = { ...sample, template_num: 'S-1', assigned_resources: assigned('Emil') };
  const template = await admin.post<WorkSkillTemplate>('workskilltemplates', body);
  const sheets = (await admin.list<WorkSkill>('workskills?type=list')).rows;
  const sheet = sheets.find((one) => one.skill_template_name.template_id === template._id)!;
  const path = `workskills/${sheet._id}`;
  const used = sheets.flatMap((one) => one.skill_elements.flatMap((row) => row.rating_self ?? []));
  const points = (count: number) => used.find(({ lookup_name }) => lookup_name === String(count));
  /** Fills every rater's columns, as a forged request would. */
  const everywhere = (text: string, rating: unknown) => ({
    work_resource: { work_resource_id: idOf('Dev') },
    skill_elements: sheet.skill_elements.map((row) => ({
      ...row,
      weight: 100,
      ...Object.fromEntries(
        ['self', 'supervisor', 'bu_head'].flatMap((rater) => [
          [`response_${rater}`, text],
          [`rating_${rater}`, rating],
        ]),
      ),
    })),
  });
  const first = async () => (await emil.get<WorkSkill>(path)).skill_elements[0]!;

  await Promise.all([
    emil.put(path, everywhere('mine', points(5))),
    supervisor.put(path, everywhere('boss', points(4))),
    head.put(path, everywhere('head', points(3))),
    admin.put(path, { ...everywhere('admin', points(3)), description: 'Noted' }),
  ]);
  // The skill weighs 3, the raters 20, 50 and 30.
  const rated = {
    response_self: 'mine',
    response_supervisor: 'boss',
    response_bu_head: 'head',
    weight_rating_self: 3,
    weight_rating_supervisor: 6,
    weight_rating_bu_head: 2.7,
  };
  expect(await first()).toMatchObject(rated);
  expect(await head.get(path)).toMatchObject({
    description: 'Noted',
    rates_as: ['bu_head'],
    work_resource: sheet.work_resource,
  });
  expect((await colleague.ask('PUT', path, everywhere('x', points(3)))).status).toBe(404);
  expect((await emil.ask('PUT', path, everywhere('x', sheet.status))).status).toBe(400);

  await admin.put(`workskilltemplates/${template._id}`, { weight_for_self: 120 });
  expect(await first()).toMatchObject({ response_self: 'mine', weight_rating_self: 9, weight_rating_supervisor: 3 });
  for (const who of [emil, head]) await who.put(path, everywhere('', undefined));
  const { rating_self, weight_rating_self, rating_bu_head } = await first();
  expect([rating_self, weight_rating_self, rating_bu_head?.lookup_name]).toEqual([undefined, undefined, '3']);

  // Others complete it, and that holds for these ratings: a new weight leaves them, and a new rating opens it again.
  const completed = { status: sheets.find(({ status }) => status.lookup_name === 'COMPLETED')!.status };
  expect((await emil.ask('PUT', path, completed)).status).toBe(403);
  await supervisor.put(path, completed);
  const { skill_elements } = await emil.get<WorkSkill>(path);
  await admin.put(`workskilltemplates/${template._id}`, { weight_for_self: 900 });
  expect(await emil.get(path)).toMatchObject({ ...completed, skill_elements });
  await emil.put(path, { skill_elements });
  expect(await emil.get(path)).toMatchObject(completed);
  expect(await emil.put(path, everywhere('mine', points(5)))).toMatchObject({ status: { lookup_name: 'IN_PROGRESS' } });
});

it('imports skills from a workbook, and keeps their number and group afterwards', async () => {
  const header = ['skill_num', 'skill_name', 'skill_group', 'business_entity_name'];
  const file = await writeWorkbook('Skills', { header, rows: [['900', 'Diving', 'Technical', 'Head office']] });
  const description = { enterpriseId: 3, pageName: 'workskillelements' };
  await admin.post(
    'importsdataapi',
    admin.form(['importsData', description], ['excelFile', 'skills.xlsx', Uint8Array.from(file)]),
  );
  const [skill] = (await admin.list('workskillelements?type=list&search=Diving')).rows;
  const changes = { skill_num: '901', skill_name: 'Hull diving', skill_group: { lookup_id: -1, lookup_name: 'TOOLS' } };
  expect(await admin.put(`workskillelements/${skill!._id}`, changes)).toMatchObject({
    skill_num: '900',
    skill_name: 'Hull diving',
    skill_group: { lookup_name: 'TECHNICAL' },
  });
});
