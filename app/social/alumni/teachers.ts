import { teacher } from '../../../domain/social/alumni/teacher.ts';
import { attributesPart } from '../../framework/blocks/attributes-part.ts';
import { addressPart } from '../../framework/blocks/record-parts.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import { IMPORT_IDS } from './honours.ts';

const BASE = '/alumnifeatures/teachers';

export const teachers = kind(teacher, {
  title: 'COMMON_PAGE_TITLES.TEACHERS',
  recordTitle: 'COMMON_PAGE_TITLES.TEACHER',
  base: BASE,
  paths: { list: `${BASE}/list`, create: `${BASE}/:enterpriseId/create` },
  fields: {
    teacher_name: { label: 'ALUMNI.TEACHER_NAME' },
    f_name: { label: 'COMMON_FIELDS.FIRST_NAME' },
    l_name: { label: 'COMMON_FIELDS.LAST_NAME' },
    nick_name: { label: 'USERS.NICK_NAME' },
    gender: { label: 'REGISTRATION.GENDER', pick: 0 },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0, in: ['create', 'view'] },
    summary: { label: 'ALUMNI.SUMMARY' },
    teacher_image_path: { label: 'ENTERPRISES.PICTURE' },
    address: addressPart({ flag: 'users' }),
    teacherAttributes: attributesPart('TEACHERS', 'teacherAttributes', 'newTeacherAttributes'),
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: { sheet: false } },
  list: {
    columns: 'getTeachersColumnHeaders',
    lines: ['teacher_name', 'summary', 'status'],
    picture: ({ teacher_image_path, teacher_image_name }) =>
      teacher_image_name && `${teacher_image_path}/${teacher_image_name}`,
    links: ['teacher_name'],
    tiles: true,
    track: 'TEACHERS_LIST',
    header: { IMPORT: importing('teachers', { ids: IMPORT_IDS, noFile: 'COMMON_VALIDATION_MESSAGES.VALID_FILETYPE' }) },
  },
  create: { track: 'TEACHERS_CREATE' },
  edit: { track: 'TEACHERS_EDIT', title: ({ teacher_name }) => teacher_name },
  view: { track: 'TEACHERS_VIEW' },
  status: { statuses: 'TEACHER_STATUSES' },
});
