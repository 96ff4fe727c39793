import type { AddressEntry, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { statusRules } from '../../records/action-rules.ts';
import { addressList } from '../../records/contact-specs.ts';
import { image, list, lookup, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** Somebody who teaches, or has taught, at the enterprise. Teachers need no account. */
export interface Teacher extends TenantRecord {
  teacher_name: string;
  f_name: string;
  l_name: string;
  nick_name?: string;
  status: LookupRef;
  gender?: LookupRef;
  summary?: string;
  address: AddressEntry[];
  teacherAttributes?: StoredAttribute[];
  teacher_image_path?: string;
  teacher_image_name?: string;
}

export const teacher = core<Teacher>({
  path: 'teachers',
  display: 'teacher_name',
  search: ['teacher_name', 'f_name', 'l_name', 'nick_name'],
  page: 'TEACHERS',
  json: 'teachersData',
  fields: {
    teacher_name: text({ required: true, max: 80 }),
    f_name: text({ required: true, max: 60 }),
    l_name: text({ required: true, max: 60 }),
    nick_name: text({ max: 60 }),
    status: lookup('TEACHER_STATUSES', { required: true }),
    gender: lookup('GENDER'),
    summary: text({ max: 2000 }),
    address: addressList({ required: true }),
    teacherAttributes: list(),
    teacher_image_path: image('teacherImage', 'teacher_image_name', { public: true }),
  },
  unique: [['teacher_name']],
  indexed: ['f_name', 'l_name', 'status.lookup_name'],
  actions: statusRules,
  tiles: {
    TOTAL_TEACHERS: {},
    TOTAL_TEACHERS_ACTIVE: { 'status.lookup_name': 'ACTIVE' },
    TOTAL_TEACHERS_INACTIVE: { 'status.lookup_name': 'INACTIVE' },
  },
});
