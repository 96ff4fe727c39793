import { facility } from '../../../domain/facilities/sites/facility.ts';
import { DEMO_ENTERPRISES } from '../../admin/tenants/demo-enterprises.ts';
import { storyOf } from '../../admin/tenants/scenes.ts';
import { seed } from '../../engine/seeds/seed.ts';

type Places = Readonly<Record<string, Readonly<Record<string, string | number>>>>;

const SCHOOL: Places = {
  'Main hall': { Capacity: 300, Equipment: 'Stage, projector, piano' },
  'Running track': { Lanes: 6, Surface: 'Synthetic' },
  Library: { Capacity: 40, Equipment: 'Reading lamps, screen' },
  Gymnasium: { Capacity: 180, Surface: 'Wood' },
  'Science lab': { Capacity: 24, Equipment: 'Fume hood, microscopes' },
};
const COMPANY: Places = {
  'Training room': { Capacity: 16, Equipment: 'Screen, whiteboard' },
  'Main gate': {},
  Canteen: { Capacity: 120 },
};

export default seed('facilities', 26, async ({ addAll, enterprise, lookup }) => {
  for (const demo of DEMO_ENTERPRISES) {
    const { line, city, zip, country } = demo.address;
    const places = storyOf(demo, { school: SCHOOL, company: COMPANY, platform: {} });
    await addAll(
      facility,
      Object.entries(places).map(([facility_name, attributes]) => ({
        enterprise: enterprise(demo.id),
        facility_name,
        facilityTypeAttributes: Object.entries(attributes).map(([attribute_name, value]) => ({
          attribute_name,
          attribute_values: [value],
        })),
        settings: {
          is_events_enabled: true,
          advanced_reservation_window_in_days: 365,
          early_checkin_window_in_mins: 15,
          expiration_grace_period_in_mins: 15,
          max_reservation_window_in_hrs: 48,
        },
        address: { address_line1: line, city, ZIP: zip, country: lookup('COUNTRIES', country) },
        is_enabled: true,
      })),
    );
  }
});
