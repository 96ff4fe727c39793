import { type UserTypeRegistration, userTypeRegistration } from '../../domain/admin/users/user-type-registration.ts';
import type { OtherChanged } from '../engine/records/hooks.ts';
import { notify } from './notify.ts';

const DECIDED = {
  APPROVED: {
    en: 'Your request was approved: you now belong to “{name}”',
    hd: 'आपका अनुरोध स्वीकृत हुआ: अब आप “{name}” में शामिल हैं',
    sp: 'Tu solicitud se ha aprobado: ya formas parte de «{name}»',
    te: 'మీ అభ్యర్థన ఆమోదించబడింది: ఇప్పుడు మీరు “{name}”లో ఉన్నారు',
  },
  REJECTED: {
    en: 'Your request to belong to “{name}” was rejected',
    hd: '“{name}” में शामिल होने का आपका अनुरोध अस्वीकार हुआ',
    sp: 'Tu solicitud para formar parte de «{name}» se ha rechazado',
    te: '“{name}”లో చేరాలన్న మీ అభ్యర్థన తిరస్కరించబడింది',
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
