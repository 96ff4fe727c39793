import { type UserTypeRegistration, userTypeRegistration } from '../../domain/admin/users/user-type-registration.ts';
import type { OtherChanged } from '../engine/records/hooks.ts';
import { notify } from './notify.ts';

const DECIDED = {
  APPROVED: {
    en: 'Your request was approved: you are registered as {name}',
    hd: 'आपका अनुरोध स्वीकृत हुआ: अब आपका पंजीकरण {name} के रूप में है',
    sp: 'Tu solicitud se ha aprobado: ya constas como {name}',
    te: 'మీ అభ్యర్థన ఆమోదించబడింది: మీరు ఇప్పుడు {name}గా నమోదయ్యారు',
  },
  REJECTED: {
    en: 'Your request to be registered as {name} was rejected',
    hd: '{name} के रूप में पंजीकरण का आपका अनुरोध अस्वीकार हुआ',
    sp: 'Tu solicitud de inscripción como {name} se ha rechazado',
    te: '{name}గా నమోదు కావాలన్న మీ అభ్యర్థన తిరస్కరించబడింది',
  },
};

/** Tells whoever has asked for a user type. Their app reads its types and rights again when this arrives. */
export async function tellOfDecision({ record, before, core, work }: OtherChanged): Promise<void> {
  if (core.path !== userTypeRegistration.path) return;
  const { _id, user_profile_id, enterprise, user_type_display_name, status } = record as UserTypeRegistration;
  if (status === 'REQUESTED' || status === (before as UserTypeRegistration).status) return;
  await notify(work, {
    to: [user_profile_id],
    enterprise,
    about: { page: 'USERTYPE_REGISTRATION_APPROVALS', id: _id, name: user_type_display_name },
    type: 'UPDATE',
    text: DECIDED[status],
    route: `/myprofile/${user_profile_id}/view`,
  });
}
