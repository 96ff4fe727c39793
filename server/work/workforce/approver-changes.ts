import { type ConfigOption, configOption } from '../../../domain/admin/config/config-option.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { configOptionNamesEnum as names } from '../../../domain/constants/config-options.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { OtherWritten } from '../../engine/records/hooks.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { enterpriseIdOf } from '../../engine/records/records.ts';
import { profileStanding } from '../../notifications/index.ts';
import { approvalSettingsOf } from './approval-settings.ts';
import { inEnterprise } from './standing.ts';

const SETTINGS: readonly string[] = [names.APPROVAL_SETTINGS, names.APPROVERS_SETTING];

interface ApproverChange {
  readonly enterpriseId: number;
  /** The time and pay records that others may have to answer now; `entity` is the field with their business entity. */
  concerned(entity?: string): Condition;
}

const standingOf = (one: object, now: Date) => [isEmployed(one, now), profileStanding(one)];

/** What a write to a person, an employee or the approval settings does to who is asked to answer. */
export async function approverChange(written: OtherWritten): Promise<ApproverChange | undefined> {
  const { record, core, work, before } = written;
  const enterpriseId = enterpriseIdOf(record);
  if (core.path === configOption.path)
    return SETTINGS.includes((record as unknown as ConfigOption).configoption_name)
      ? { enterpriseId, concerned: () => ({ all: [] }) }
      : undefined;
  const path = { [userProfile.path]: 'user_profile.user_profile_id', [workResource.path]: '_id' }[core.path];
  if (!path || !before) return undefined;
  // Somebody's last day may have passed since their last change.
  const earlier = [work.now, new Date(before.updatedAt)].map((time) => standingOf(before, time));
  if (earlier.every((one) => isSame(one, standingOf(record, work.now)))) return undefined;
  const people = { all: [inEnterprise(enterpriseId), { path, is: record._id }] };
  const ids = (await work.records.find(workResource, people)).map(({ _id }) => _id);
  if (!ids.length) return undefined;
  const { approvers } = await approvalSettingsOf(work, enterpriseId);
  const entityIds = approvers.filter(({ id }) => ids.includes(id)).map((one) => one.business_entity_name.lookup_id);
  return {
    enterpriseId,
    concerned: (entity = 'business_entity_name') => ({
      any: [
        { path: 'supervisor.work_resource_id', is: ids },
        { path: 'department_head.work_resource_id', is: ids },
        { path: `${entity}.lookup_id`, is: entityIds },
      ],
    }),
  };
}
