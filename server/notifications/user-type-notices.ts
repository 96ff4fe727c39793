import { type UserTypeRegistration, userTypeRegistration } from '../../domain/admin/users/user-type-registration.ts';
import type { AnyCore } from '../../domain/records/record-core.ts';
import type { OtherChanged, OtherRemoved } from '../engine/records/hooks.ts';
import type { Work } from '../engine/work.ts';
import { notify } from './notify.ts';

const WORDS = {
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
  REQUESTED: {
    en: 'Your request to belong to “{name}” was deleted. You can ask again.',
    hd: '“{name}” में शामिल होने का आपका अनुरोध हटा दिया गया। आप फिर से अनुरोध कर सकते हैं।',
    sp: 'Tu solicitud para formar parte de «{name}» se ha eliminado. Puedes volver a pedirlo.',
    te: '“{name}”లో చేరాలన్న మీ అభ్యర్థన తొలగించబడింది. మీరు మళ్లీ అడగవచ్చు.',
  },
};

/** Tells whoever has asked for a user type. Their app reads its types and rights again when this arrives. */
async function tell(work: Work, request: UserTypeRegistration): Promise<void> {
  const { _id, user_profile_id, enterprise, user_type_display_name, status } = request;
  await notify(work, {
    to: [user_profile_id],
    enterprise,
    about: { page: 'USERTYPE_REGISTRATION_APPROVALS', id: _id, name: user_type_display_name },
    type: 'UPDATE',
    text: WORDS[status],
    route: `/myprofile/${user_profile_id}/view`,
  });
}

const isRequest = (core: AnyCore) => core.path === userTypeRegistration.path;

export async function tellOfDecision({ record, before, core, work }: OtherChanged): Promise<void> {
  if (!isRequest(core)) return;
  const [request, { status }] = [record as UserTypeRegistration, before as UserTypeRegistration];
  if (request.status !== 'REQUESTED' && request.status !== status) await tell(work, request);
}

export async function tellOfRemoval({ record, core, work }: OtherRemoved): Promise<void> {
  if (isRequest(core) && (record as UserTypeRegistration).status === 'REQUESTED')
    await tell(work, record as UserTypeRegistration);
}
