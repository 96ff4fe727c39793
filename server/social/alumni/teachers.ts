import { teacher } from '../../../domain/social/alumni/teacher.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';

export default collection(teacher, {
  sort: 'l_name$1',
  attributes: [{ field: 'teacherAttributes', changed: 'teacherAttributes', added: 'newTeacherAttributes' }],
  beforeWrite({ draft, before }) {
    if ((!before || 'address' in draft) && (draft.address || []).filter(({ primary }) => primary).length !== 1)
      throw new Refusal(400, 'A teacher needs one primary address', {
        text: 'ADDRESS_LINES.PRIMARY_MISSING',
        field: 'address',
      });
  },
  import: {
    key: ['teacher_name'],
    columns: [
      'teacher_name',
      'f_name',
      'l_name',
      'nick_name',
      'gender',
      'status',
      'summary',
      'address.address_label',
      'address.address_line1',
      'address.address_line2',
      'address.city',
      'address.country',
      'address.ZIP',
      'address.email',
      'address.phone',
    ],
    complete({ draft }) {
      const [first] = draft.address ?? [];
      if (first) first.primary = true;
    },
    async completeNew({ draft, work }) {
      draft.status ??= await lookupRef(work, 'TEACHER_STATUSES', 'ACTIVE');
    },
  },
});
