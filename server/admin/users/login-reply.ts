import { configOption } from '../../../domain/admin/config/config-option.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { LoginHistoryInfo, LoginReplyBody } from '../../../domain/admin/users/login.ts';
import { loginHistory } from '../../../domain/admin/users/login-history.ts';
import { preferencesInEffect } from '../../../domain/admin/users/preferences.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import { notFound } from '../../engine/http/refusal.ts';
import type { Stored } from '../../engine/records/records.ts';
import { fingerprint } from '../../engine/session/secrets.ts';
import { accountIdOf, enterpriseRefOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { openSettings } from '../config/option-secrets.ts';
import { callToken } from './call-token.ts';
import { keepPushToken } from './push-tokens.ts';

export interface SignIn {
  /** Where the person works now, when it is not the profile's own enterprise. */
  readonly enterpriseId?: number;
  readonly origin: string;
  readonly ip: string;
  readonly guest?: boolean;
  /** What the app told about the device. */
  readonly device?: Partial<Record<keyof LoginHistoryInfo, unknown>>;
}

const text = (value: unknown) => (typeof value === 'string' ? value.slice(0, 200) : '');

/** The user types that a person holds or has asked for, below the role that they belong to. */
async function typesOf(work: Work, profile: Stored<UserProfile>) {
  const held = (profile.user_types ?? []).map((type) => Number(type.user_type_id));
  const asked = await work.records.find(userTypeRegistration, {
    all: [
      { path: 'user_profile_id', is: profile._id },
      { path: 'status', is: 'REQUESTED' },
    ],
  });
  const states = new Map([
    ...asked.map((one) => [one.user_type_id, false] as const),
    ...held.map((id) => [id, true] as const),
  ]);
  return {
    userRoleAndTypeHistoryTypeIds: [...states.keys()],
    userRoleAndTypeHistoryObj: {
      [profile.user_role.lookup_name]: Object.fromEntries([...states].map(([id, is_active]) => [id, { is_active }])),
    },
  };
}

/** Opens a session for a profile, notes the sign-in, and tells the app all that it keeps about the person. */
export async function signIn(
  work: Work,
  profile: Stored<UserProfile>,
  from: SignIn,
): Promise<LoginReplyBody & { replyToken: string }> {
  const enterpriseId = from.enterpriseId ?? profile.enterprise.enterprise_id;
  const [account, home, [general]] = await Promise.all([
    work.records.get(userAccount, accountIdOf(profile)),
    work.records.get(enterprise, enterpriseId),
    work.records.find(configOption, {
      all: [
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { path: 'configoption_name', is: 'generalSettings' },
      ],
    }),
  ]);
  if (!account || !home) throw notFound();
  const { enterprise_id: ownId } = profile.enterprise;
  // Administrators keep their language where they only visit.
  const ownHome = (ownId === enterpriseId ? home : await work.records.get(enterprise, ownId)) ?? home;
  const now = work.now.toISOString();
  const person = personOf(profile, account);
  const history = from.guest
    ? undefined
    : await work.records.insert(loginHistory, {
        enterprise: enterpriseRefOf(home),
        user_profile: { ...person, user_account: account.user_account },
        login_time: now,
        logout_time: null,
        ip_address: from.ip,
        device_type: text(from.device?.device_type),
        OS: text(from.device?.OS),
        browser_name: text(from.device?.browser_name),
        browser_version: text(from.device?.browser_version),
        USER_AGENT: text(from.device?.user_agent),
      });
  const token = await work.server.sessions.open(work.tx, profile._id, enterpriseId, work.now, from.guest, history?._id);
  if (!from.guest) await keepPushToken(work, fingerprint(token), from.device?.browsertoken);
  const lastActive = account.last_active ?? account.createdAt;
  if (!from.guest) await work.records.updateQuietly(userAccount, account._id, { last_active: now });
  const types = profile.user_types ?? [];
  return {
    replyToken: token,
    user: {
      user_id: account._id,
      user_profile_id: profile._id,
      user_account: account.user_account,
      user_alias_name: account.user_alias_name ?? '',
      f_name: profile.f_name,
      l_name: profile.l_name,
      user_image_path: person.user_image_path ?? '',
      user_image_name: person.user_image_name ?? '',
      mobile_number: account.mobile_number ?? '',
      enterprise: {
        _id: home._id,
        ...enterpriseRefOf(home),
        enterprise_icon_file_path: home.enterprise_icon_file_path,
        enterprise_icon: home.enterprise_icon,
        enterprise_image_path: home.enterprise_icon ? `${home.enterprise_icon_file_path}/${home.enterprise_icon}` : '',
        parent_enterprise_id: home.parent_enterprise_id?._id,
        allow_child_enterprises: home.allow_child_enterprises,
        enterprise_category: home.enterprise_category,
        enterprise_type: home.enterprise_type,
      },
      preferences: preferencesInEffect(profile, account, ownHome),
      generalsettings: {
        configoption_json: openSettings(
          work,
          'generalSettings',
          (general?.configoption_json ?? {}) as Record<string, unknown>,
        ),
      },
      user_role: profile.user_role,
      user_types: types.map((type) => ({ ...type, user_type_id: Number(type.user_type_id) })),
      ...(await typesOf(work, profile)),
      last_active: lastActive,
      createdAt: account.createdAt,
    },
    s3BucketUrl: from.origin,
    s3Url: from.origin,
    callToken: callToken(work, profile._id, `${profile.f_name} ${profile.l_name}`),
  };
}
