import { text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** Somebody has dialled the enterprise's number from the app. */
export interface CallRequest extends TenantRecord {
  callFrom: {
    userId: number;
    userAccount: string;
    userName: string;
    mobileNumberCountrycode: string;
    mobileNumber: string;
  };
  deviceId: string;
}

export const callRequest = core<CallRequest>({
  path: 'callrequests',
  display: 'callFrom.userName',
  fields: { 'callFrom.userName': text(), deviceId: text({ max: 100 }) },
});
