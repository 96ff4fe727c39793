import { flag, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** An offer to the visitors of a facility. */
export interface Promotion extends TenantRecord {
  promotion_name: string;
  description?: string;
  facility_id: number;
  is_enabled: boolean;
}

export const promotion = core<Promotion>({
  path: 'promotions',
  display: 'promotion_name',
  fields: {
    promotion_name: text({ required: true, max: 120 }),
    description: text({ max: 500 }),
    facility_id: reference('facilities', { flat: true, required: true }),
    is_enabled: flag(true),
  },
  indexed: ['facility_id'],
});
