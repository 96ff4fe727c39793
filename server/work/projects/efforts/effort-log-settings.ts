import {
  type EffortLogSettings,
  effortLogSettings,
} from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import { collection } from '../../../engine/records/collection.ts';
import type { Work } from '../../../engine/work.ts';
import { oncePerWork } from '../../../engine/once-per-work.ts';
import { inEnterprise } from '../../workforce/standing.ts';

const known = oncePerWork<EffortLogSettings[]>();

export const effortSettingsOf = (work: Work, enterpriseId: number): Promise<EffortLogSettings[]> =>
  known(work, enterpriseId, () => work.records.find(effortLogSettings, inEnterprise(enterpriseId)));

export default collection(effortLogSettings, {
  sort: 'effective_start_date$-1',
});
