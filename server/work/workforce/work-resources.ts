import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { isPrivileged } from '../../../domain/records/actor.ts';
import { infraElement, isHeldBy } from '../../../domain/work/projects/infra-element.ts';
import { experienceOf, withOneCurrent } from '../../../domain/work/workforce/employment-rules.ts';
import { employmentOf, type WorkResource, workResource } from '../../../domain/work/workforce/work-resource.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Query } from '../../engine/records/list-request.ts';
import { pickRecords } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { stampLines } from '../../engine/records/line-stamps.ts';

const DATED_LINES = ['employment_profile', 'addresses', 'public_profile'] as const;
const PERSONAL_LINES = ['addresses', 'relationship_profile', 'public_profile', 'devices'] as const;

const IMPORTED_EMPLOYMENT = [
  'business_entity_name',
  'resource_number',
  'employment_role',
  'designation',
  'department',
  'team',
  'work_location',
  'supervisor.work_resource_name',
  'department_head.work_resource_name',
  'effective_start_date',
];

/** The caller's own record in an enterprise. */
export const ownWorkResource = ({ records, caller }: Work, enterpriseId: number) =>
  records.first(workResource, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'user_profile.user_profile_id', is: caller.ownProfileIds },
    ],
  });

/** What the inventory has somebody hold, on whichever page it was handed out or taken back. */
async function devicesOf({ records }: Work, { _id: holder, enterprise }: WorkResource, today: string) {
  const theirs = await records.find(infraElement, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'infra_assignments.assigned_to.work_resource_id', is: holder },
    ],
  });
  return theirs
    .filter(({ infra_assignments }) => infra_assignments.some(isHeldBy(holder, today)))
    .map(({ _id, device_name, device_number, business_entity_name }) => ({
      _id,
      device_id: _id,
      device_name,
      device_number,
      business_entity_name,
    }));
}

const MOST_CANDIDATES = 50;

/** The users who are not employed yet, as the pick list of users offers them. */
async function candidates(work: Work, query: Query): Promise<object[]> {
  const { limit: _limit, ...asked } = query;
  const enterpriseId = Number(query['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id);
  const employed = await work.records.findValues<[number]>(
    workResource,
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    ['user_profile.user_profile_id'],
  );
  // Whoever may not write their own record isn't offered themself.
  const own = isPrivileged(work.caller) ? [] : work.caller.ownProfileIds;
  const known = new Set([...employed.map(([id]) => Number(id)), ...own]);
  const users = (await pickRecords(work.server.collection('userprofiles')!, asked, work)) as { _id: number }[];
  return users.filter(({ _id }) => !known.has(_id)).slice(0, MOST_CANDIDATES);
}

export default collection(workResource, {
  access: { pick: 'members', remove: 'nobody' },
  unsearchable: ['employment_profile', ...PERSONAL_LINES],
  sort: 'l_name$1',
  sortAs: Object.fromEntries(
    ['business_entity_name', 'designation', 'department'].map((name) => [
      `employment_profile.${name}.lookup_name`,
      `employment_profiles.${name}.lookup_name` as const,
    ]),
  ),
  reads: { candidates: { right: 'CREATE', run: ({ work, query }) => candidates(work, query) } },
  filters: { user_profile_id: ({ value: id }) => ({ path: 'user_profile.user_profile_id', is: id }) },
  pick: {
    fields: [
      'work_resource_id' as never,
      'f_name',
      'l_name',
      'user_profile',
      'employment_profile',
      'employment_profiles',
    ],
  },
  import: {
    key: ['user_profile.display_name'],
    columns: [
      'user_profile.display_name',
      'f_name',
      'l_name',
      'short_name',
      'joining_date',
      'marital_status',
      'mobile_country_code',
      'mobile_number',
      'prior_total_experience',
      'prior_relevant_experience',
      ...IMPORTED_EMPLOYMENT.map((path) => `employment_profile.${path}` as const),
    ],
  },
  defaults: () => ({ employment_profile: [] }),
  // The inventory keeps who holds them.
  adapt: ({ body: { devices: _devices, ...body } }) => body,
  beforeWrite({ draft, work, before }) {
    // The form has settled this, but an imported history has not.
    if (draft.employment_profile && draft.employment_profile.filter(({ is_enabled }) => is_enabled).length > 1)
      draft.employment_profile = withOneCurrent(
        { ...before, ...draft } as WorkResource,
        dayIn(work.now, work.caller.utcOffset),
      );
    const resource = { ...before, ...draft };
    if (resource.marital_status?.lookup_name === 'SINGLE') draft.marriage_date = undefined;
    for (const name of DATED_LINES) stampLines(draft[name], before?.[name], work);
    draft.work_resource_name = `${resource.f_name} ${resource.l_name}`;
    draft.employment_profiles = employmentOf(resource);
  },
  async present({ records: resources, work, request }) {
    const today = dayIn(work.now, work.caller.utcOffset);
    for (const resource of resources) {
      const current = resource.employment_profiles;
      Object.assign(resource, { work_resource_id: resource._id }, experienceOf(resource, today));
      if (!request) {
        resource.devices = await devicesOf(work, resource, today);
        continue;
      }
      // Lists and pick lists show where somebody works now, and none of their personal lines.
      const picked = Object.keys(current).length ? [current] : [];
      Object.assign(resource, { employment_profile: request.query['type'] === 'drop' ? picked : current });
      for (const name of PERSONAL_LINES) delete resource[name];
    }
  },
});
