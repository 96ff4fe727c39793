import { expect, it, test } from 'vitest';
import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { WorkAbsence } from '../../../domain/work/workforce/absences/work-absence.ts';
import type { WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { dayAtHarbour } from '../../engine/testing/day-at-harbour.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
await server.admit('ridge.coach', 3, 'ADMIN');
const [admin, office, hr, supervisor] = await Promise.all([
  server.signIn('harbour.admin'),
  server.signIn('ridge.coach', 3),
  server.signIn('harbour.hr'),
  server.signIn('harbour.supervisor'),
]);
const rights = (await admin.list<RoleRights>('rolerightsbypage?type=list')).rows.find(
  ({ user_role, user_type_id }) => user_role.lookup_name === 'ADMIN' && !user_type_id,
)!;
const { role_rights } = await admin.get<RoleRights>(`rolerightsbypage/${rights._id}`);
const without = (...taken: string[]) =>
  admin.put(`rolerightsbypage/${rights._id}`, {
    role_rights: laidOver(role_rights, new Map(taken.map((right) => [right.replace('/', '/actions/'), false]))),
  });

const LISTS = ['workabsences', 'workappraisals', 'workskills', 'workeffortlogs', 'workabsencesettings'];
const counts = (who: Visitor) =>
  Promise.all(LISTS.map(async (path) => (await who.list(`${path}?type=list&limit=50`)).rows.length));
const employee = (await admin.get<{ ID: number }[]>('workresources?type=drop&search=Emil'))[0]!;
await admin.post('workabsencesettings?action=derive', { work_resource_id: employee.ID });
const all = await counts(admin);
const ofEntity = (await admin.list('workabsencesettings?type=list&level=enterprise')).rows.length;

test.each([
  [[], ['all', 'all', 'all', 'all', 'all']],
  // An HR office that hires people, and one that only looks at their pages.
  [['WORK_RESOURCE_ABSENCES/view'], ['all', 'all', 'all', 'all', 'all']],
  [
    ['WORK_RESOURCES/edit', 'WORK_RESOURCE_ABSENCES/view'],
    ['none', 'all', 'all', 'all', 'all'],
  ],
  [['WORK_RESOURCES/view'], ['none', 'none', 'none', 'all', 'none']],
  [
    ['WORK_RESOURCES/view', 'WORK_PROJECTS/edit', 'WORK_CLIENT_EFFORT_LOGS/view'],
    ['none', 'none', 'none', 'none', 'none'],
  ],
  [['WORK_RESOURCE_ABSENCE_SETTINGS/view'], ['all', 'all', 'all', 'all', 'none']],
])(
  'an administrator without %j sees of absences, appraisals, skills, hours and allowances: %j',
  async (taken, seen) => {
    await without(...taken);
    const nothing = [0, 0, 0, 0, ofEntity];
    expect(await counts(office)).toEqual(seen.map((one, i) => (one === 'all' ? all : nothing)[i]));
    // Whoever is named as an approver goes by the approval settings.
    expect((await counts(hr))[0]).toBeGreaterThan(0);
    await without();
  },
);

it('leaves whoever has left their own records only, from the day after their last one', async () => {
  const asked = (await supervisor.list<WorkAbsence>('workabsences?type=list')).rows.find(
    (one) => one.supervisor?.work_resource_name === 'Stefan Vogel',
  )!;
  const path = `workresources/${asked.supervisor!.work_resource_id}`;
  const { employment_profile } = await admin.get<WorkResource>(path);
  const sees = async (lastDay: number, is_enabled: boolean) => {
    const effective_end_date = dayAtHarbour(lastDay);
    const ended = employment_profile.map((line) => ({ ...line, effective_end_date, is_enabled }));
    await admin.put(path, { employment_profile: ended });
    const { rows } = await supervisor.list<WorkAbsence>('workabsences?type=list&limit=50');
    return new Set(rows.map((one) => one.work_resource.work_resource_name)).size;
  };
  const before = await sees(400, true);
  expect(before).toBeGreaterThan(1);
  expect([await sees(0, true), await sees(2, false), await sees(-1, true), await sees(-1, false)]).toEqual([
    before,
    before,
    1,
    1,
  ]);
  expect((await supervisor.ask('PATCH', `workabsences/${asked._id}?action=respond`, {})).status).toBe(404);
  await admin.put(path, { employment_profile });
});
