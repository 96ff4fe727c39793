import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { callRequest } from '../../../domain/events/public/call-request.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import { askedEnterprise } from './public-events.ts';

interface Sent {
  enterprise?: { enterpriseId?: unknown; enterprise_id?: unknown };
  callFrom?: { mobileNumberCountrycode?: unknown; mobileNumber?: unknown };
  deviceId?: unknown;
}

const short = (value: unknown, most: number) => (typeof value === 'string' ? value.slice(0, most) : '');

export default [
  // They hold people's phone numbers.
  collection(callRequest, {
    access: { read: 'admins', write: 'nobody' },
    visible: ({ work }) => whereCallerOversees(work, 'USERS', 'VIEW'),
  }),
  // Who calls is taken from the session, whatever the body says.
  route('POST', 'api/v1/callrequests', {
    async handle(work, { body }) {
      const { records, caller } = work;
      const { enterprise, callFrom, deviceId } = body as Sent;
      const { _id } = await records.insert(callRequest, {
        enterprise: await enterpriseOf(
          work,
          askedEnterprise(work, enterprise?.enterpriseId ?? enterprise?.enterprise_id),
        ),
        callFrom: {
          userId: caller.userId,
          userAccount: (await records.get(userAccount, caller.userId))?.user_account ?? '',
          userName: `${caller.person.f_name} ${caller.person.l_name}`,
          mobileNumberCountrycode: short(callFrom?.mobileNumberCountrycode, 8),
          mobileNumber: short(callFrom?.mobileNumber, 20),
        },
        deviceId: short(deviceId, 100),
      });
      return { _id };
    },
  }),
];
