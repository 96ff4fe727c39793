import {
  type EnterpriseRegistration,
  enterpriseRegistration,
} from '../../domain/admin/tenants/enterprise-registration.ts';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import { type UserTypeRegistration, userTypeRegistration } from '../../domain/admin/users/user-type-registration.ts';
import { grants } from '../../domain/admin/users/page-rights.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { pageSettingFieldsEnum, type RightsField } from '../../domain/constants/rights.ts';
import { mayTake } from '../../domain/records/workflow.ts';
import type { OtherRemoved, OtherWritten } from '../engine/records/hooks.ts';
import { enterpriseIdOf } from '../engine/records/records.ts';
import type { Work } from '../engine/work.ts';
import { notify, withdraw, type Notice } from './notify.ts';

const ASKED = {
  en: '{actor} asks to belong to “{name}”',
  hd: '{actor} “{name}” में शामिल होना चाहते हैं',
  sp: '{actor} pide formar parte de «{name}»',
  te: '{actor} “{name}”లో చేరాలని కోరుతున్నారు',
};
const APPLIED = {
  en: '“{name}” asks to be an enterprise here',
  hd: '“{name}” यहाँ एक संस्था बनना चाहता है',
  sp: '«{name}» pide ser una entidad aquí',
  te: '“{name}” ఇక్కడ ఒక సంస్థగా చేరాలని కోరుతోంది',
};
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

/** The administrators of its enterprise, or of the platform, who may approve the record. */
async function approversOf({ record, core, work }: OtherWritten, page: PageKind): Promise<number[]> {
  const enterpriseId = enterpriseIdOf(record);
  const people = await work.records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      {
        path: 'user_role.lookup_name',
        is: enterpriseId ? ['ENTERPRISE_ADMIN', 'ADMIN'] : ['SUPER_ADMIN', 'SUB_ADMIN'],
      },
    ],
  });
  const approvers: number[] = [];
  for (const { _id, user_role, user_types = [] } of people) {
    const types = user_types.map((type) => Number(type.user_type_id));
    const rights = await work.server.rights.ofRole(enterpriseId, user_role.lookup_name, types);
    const can = (right: RightsField) => !!rights[page]?.enabled && grants(rights, page, pageSettingFieldsEnum[right]);
    const actor = { me: _id, role: user_role.lookup_name, enterpriseId, now: work.now, can };
    if (mayTake(core, 'approve', record, actor)) approvers.push(_id);
  }
  return approvers;
}

async function tellApprovers(
  written: OtherWritten,
  { page, name, text, route }: { page: PageKind; name: string; text: Notice['text']; route: string },
): Promise<void> {
  const { record, work } = written;
  const to = await approversOf(written, page);
  await notify(work, { to, about: { page, id: record._id, name }, type: 'REQUEST', text, route });
}

/** Tells whoever has asked for a user type. Their app reads its types and rights again when this arrives. */
async function tellApplicant(work: Work, request: UserTypeRegistration): Promise<void> {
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

async function followUserType(written: OtherWritten): Promise<void> {
  const request = written.record as UserTypeRegistration;
  const { _id: id, user_type_display_name: name, status } = request;
  const page = 'USERTYPE_REGISTRATION_APPROVALS';
  if (status === (written.before as UserTypeRegistration | undefined)?.status) return;
  if (status === 'REQUESTED') {
    const route = `/usertyperegistrationapprovals/usertyperegistrationapprovals/${id}/view`;
    await tellApprovers(written, { page, name, text: ASKED, route });
  } else {
    await withdraw(written.work, { page, id });
    await tellApplicant(written.work, request);
  }
}

async function followEnterprise(written: OtherWritten): Promise<void> {
  const { _id: id, enterprise_name: name } = written.record as EnterpriseRegistration;
  const page = 'ENTERPRISE_REGISTRATION_APPROVALS';
  if (written.before) return withdraw(written.work, { page, id });
  // From this page the way leads on to the enterprise.
  await tellApprovers(written, { page, name, text: APPLIED, route: `/enterprises/registrations/${id}/approve` });
}

export async function tellOfRegistration(written: OtherWritten): Promise<void> {
  if (written.core.path === userTypeRegistration.path) await followUserType(written);
  if (written.core.path === enterpriseRegistration.path) await followEnterprise(written);
}

/** Called once the notices about the record have been taken back. */
export async function tellOfRemoval({ record, core, work }: OtherRemoved): Promise<void> {
  const request = record as UserTypeRegistration;
  if (core.path === userTypeRegistration.path && request.status === 'REQUESTED') await tellApplicant(work, request);
}
