import { enterprise, type Enterprise } from '../../domain/tenants/enterprise.ts';
import { seed } from '../engine/seeds/seed.ts';

const enterpriseOf = (_id: number, enterprise_name: string, short_name: string, more: Partial<Enterprise> = {}) => ({
  _id,
  enterprise: { enterprise_id: 0, enterprise_name: 'Platform', short_name: 'Platform' },
  enterprise_name,
  short_name,
  address: [],
  allow_child_enterprises: false,
  is_predefined: true,
  apk_types: [],
  ...more,
});

/** The platform itself comes first of all: every other record belongs to it or to an enterprise below it. */
export default [
  seed('platform', 0, async ({ add }) => void (await add(enterprise, enterpriseOf(0, 'Platform', 'Platform')))),
  seed('enterprises', 10, async ({ add, lookup, work }) => {
    const active = lookup('ENTERPRISE_STATUSES', 'ACTIVE');
    const school = lookup('ENTERPRISE_TYPES', 'SCHOOLS');
    const business = lookup('ENTERPRISE_TYPES', 'BUSINESSES');
    await work.records.update(enterprise, 0, { status: active });
    const ridge = { _id: 1, short_name: 'Ridge' };
    await add(enterprise, enterpriseOf(1, 'Ridge School', 'Ridge', { status: active, enterprise_type: school, allow_child_enterprises: true }));
    await add(enterprise, enterpriseOf(2, 'Lakeside School', 'Lakeside', { status: active, enterprise_type: school, parent_enterprise_id: ridge }));
    await add(enterprise, enterpriseOf(3, 'Harbour Works', 'Harbour', { status: active, enterprise_type: business }));
    await add(enterprise, enterpriseOf(4, 'Maple Grove School', 'Maple', { status: active, enterprise_type: school, is_predefined: false }));
  }),
];
