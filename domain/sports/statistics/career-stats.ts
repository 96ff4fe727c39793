/*
 * Builds the record definition for career summaries, one collection per sport, with the same
 * fields in each.
 */
import { flag, object, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import type { Figures } from './figure-values.ts';
import type { SportFigures } from './sport-figures.ts';

/** One athlete's career summary in one sport. */
export interface AthleteSummaryStats extends TenantRecord {
  user_profile_id: number;
  stats: Figures;
  is_enabled: boolean;
}

/**
 * The sport supplies only the path: BASKETBALL gives `basketballathletesummarystats`. The athlete
 * is required and fixed, while `stats` is a plain object without specs for single figures.
 */
export const careerStatsOf = ({ careerCollection }: SportFigures) =>
  core<AthleteSummaryStats>({
    path: careerCollection,
    display: 'user_profile_id',
    fields: {
      user_profile_id: reference('userprofiles', { flat: true, required: true, fixed: 'kept' }),
      stats: object(),
      is_enabled: flag(true),
    },
    indexed: ['user_profile_id'],
  });
