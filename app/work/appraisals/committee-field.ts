import { inject } from '@angular/core';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { isAmong } from '../../../domain/work/appraisals/appraisal-steps.ts';
import { workResource, type WorkResourceRef } from '../../../domain/work/workforce/work-resource.ts';
import { Collections } from '../../core/rest/collections.ts';

interface WithCommittee {
  readonly values: { enterprise?: EnterpriseRef | null; apparaisal_committee?: WorkResourceRef[] | null };
}

async function getAppraisalCommitteeList({ values: { enterprise, apparaisal_committee } }: WithCommittee) {
  if (!apparaisal_committee?.length) return '';
  const query = [['enterprise.enterprise_id', enterprise?.enterprise_id]] as const;
  const employed = await inject(Collections).of(workResource).pick(query);
  return employed.flatMap(({ ID, NAME }) => (isAmong(apparaisal_committee, ID) ? NAME : [])).join(', ');
}

/** The members who are still employed, in the order of the work resources. */
export const committeeNames = {
  label: 'WORK_APPRAISALS.WORK_APPRAISAL_COMMITTEE',
  control: 'shown',
  dependsOn: ['apparaisal_committee'],
  derive: getAppraisalCommitteeList,
} as const;
