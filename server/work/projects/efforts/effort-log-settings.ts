import {
  type EffortLogSettings,
  effortLogSettings,
} from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import { dayOf } from '../../../../domain/work/workforce/time-record.ts';
import { badRequest } from '../../../engine/http/refusal.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { Work } from '../../../engine/work.ts';
import { inEnterprise, oncePerWork } from '../../workforce/standing.ts';

const known = oncePerWork<EffortLogSettings[]>();

export const effortSettingsOf = (work: Work, enterpriseId: number): Promise<EffortLogSettings[]> =>
  known(work, enterpriseId, () => work.records.find(effortLogSettings, inEnterprise(enterpriseId)));

export default collection(effortLogSettings, {
  sort: 'effective_start_date$-1',
  beforeWrite({ draft, before }) {
    const { effective_start_date, effective_end_date } = { ...before, ...draft } as EffortLogSettings;
    if (dayOf(effective_end_date) < dayOf(effective_start_date)) throw badRequest('The period ends before it begins');
  },
});
