import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { UserType } from '../../../domain/admin/users/user-type.ts';
import type { UserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';

/** What a user type registration says about who asks for which type. */
export const requestOf = (account: UserAccount, profile: UserProfile, type: UserType) =>
  ({
    user_profile_id: profile._id,
    display_name: profile.display_name,
    user_id: account._id,
    fname: account.f_name,
    mname: account.m_name,
    lname: account.l_name,
    nickname: account.nick_name,
    email: account.email,
    user_type_id: type._id,
    user_type_name: type.user_type_name,
    user_type_display_name: type.user_type_display_name,
  }) satisfies Partial<UserTypeRegistration>;
