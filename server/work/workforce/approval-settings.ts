import { configOption } from '../../../domain/admin/config/config-option.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { configOptionNamesEnum as names } from '../../../domain/constants/config-options.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { ApprovalSettings } from '../../../domain/work/workforce/approval-settings.ts';
import { isEmployed } from '../../../domain/work/workforce/employment-rules.ts';
import { workResource } from '../../../domain/work/workforce/work-resource.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

export async function approvalSettingsOf({ records }: Work, enterpriseId: number): Promise<ApprovalSettings> {
  const options = await records.find(configOption, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'configoption_name', is: [names.APPROVAL_SETTINGS, names.APPROVERS_SETTING] },
    ],
  });
  const listOf = <T>(name: string, key: string): T[] => {
    const list = valueAt(options.find((one) => one.configoption_name === name)?.configoption_json, key);
    return Array.isArray(list) ? list.filter(Boolean) : [];
  };
  return {
    rows: listOf(names.APPROVAL_SETTINGS, 'approversjson'),
    approvers: listOf(names.APPROVERS_SETTING, 'approvers'),
  };
}

/** The same without the approvers whose last day has passed, or who can't sign in: they have no turn any more. */
export async function approvalSettingsNow(work: Work, enterpriseId: number): Promise<ApprovalSettings> {
  const { rows, approvers } = await approvalSettingsOf(work, enterpriseId);
  const staff = await work.records.find(workResource, { path: '_id', is: approvers.map(({ id }) => id) });
  const profileIds = staff.map(({ user_profile }) => user_profile.user_profile_id);
  const profiles = await work.records.find(userProfile, { path: '_id', is: profileIds });
  const active = profiles.filter(isActive).map(({ _id }) => _id);
  const today = dayIn(work.now, work.caller.utcOffset);
  const gone = staff.filter((one, i) => !isEmployed(one, today) || !active.includes(profileIds[i]!));
  return { rows, approvers: approvers.filter(({ id }) => !gone.some(({ _id }) => _id === id)) };
}
