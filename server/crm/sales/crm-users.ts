import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { crmSalesRep } from '../../../domain/crm/sales/crm-sales-rep.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Filter } from '../../engine/records/hooks.ts';
import { whereCallerCan } from '../../engine/records/where-caller.ts';
import { reportRecords } from '../../engine/reports/list-report.ts';

async function isSalesRep({ work }: Filter): Promise<Condition> {
  const { enterprise_id } = work.caller.enterprise;
  const own: Condition = enterprise_id ? { path: 'enterprise.enterprise_id', is: enterprise_id } : { all: [] };
  const known = await whereCallerCan(work, 'CRM_SALESREPS', 'VIEW');
  const reps = await work.records.find(crmSalesRep, { all: [own, known] });
  return { path: '_id', is: reps.flatMap(({ work_resourse }) => work_resourse.user_profile?.user_profile_id ?? []) };
}

const isOn = (value: string | undefined) => !!value && value !== 'false';

/** The enterprise's people as a workbook. Buyers are those with a user type of that name. */
export default route('GET', 'api/v1/crmusers', {
  handle(work, { query: { type, search, STATUS, userType, salesrep, buyer } }) {
    if (type !== 'report') throw notFound();
    const asked = Object.entries({
      mobileStatus: 'true',
      search,
      'status.lookup_name': STATUS,
      usertypeids: userType,
      salesrep: isOn(salesrep) && 'true',
      'user_types.user_type_name': isOn(buyer) && 'BUYER',
    }).filter((entry): entry is [string, string] => !!entry[1]);
    const people = work.server.collection(userProfile.path)!;
    const filters = { ...people.filters, salesrep: isSalesRep };
    return reportRecords({ ...people, filters }, Object.fromEntries(asked), work);
  },
});
