import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { reportRecords } from '../../engine/reports/list-report.ts';

/** The enterprise's people as a workbook. Sales representatives and buyers are those with a user type of that name. */
export default route('GET', 'api/v1/crmusers', {
  handle(work, { query: { type, search, STATUS, userType, salesrep, buyer } }) {
    if (type !== 'report') throw notFound();
    const asked = Object.entries({
      mobileStatus: 'true',
      search,
      'status.lookup_name': STATUS,
      usertypeids: userType,
      'user_types.user_type_name': salesrep ? 'SALESREP' : buyer && 'BUYER',
    }).filter((entry): entry is [string, string] => !!entry[1]);
    return reportRecords(work.server.collection(userProfile.path)!, Object.fromEntries(asked), work);
  },
});
