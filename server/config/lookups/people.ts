import { ON_OR_OFF, type FirstLookups } from './first-code.ts';

const role = (key: string, text: string) => ({ key, text });

/** People, their accounts and how to reach them. */
export const peopleLookups: FirstLookups = {
  ADDRESS_TYPES: ['Home', 'Work', 'Billing', 'Shipping', 'Other'],
  CALENDAR_TYPES: ['Google', 'Microsoft', 'Apple', 'Other'],
  CONTACT_TYPES: ['Primary', 'Work', 'Home', 'Emergency', 'Billing', 'Other'],
  GENDER: ['Female', 'Male', 'Non-binary', 'Prefer not to say'],
  MARITAL_STATUSES: ['Married', 'Single', 'Divorced', 'Widowed', 'Separated'],
  PROFANITY_FILTERS: [
    'admin', 'administrator', 'moderator', 'root', 'support', 'system', 'bastard', 'crap', 'damn', 'idiot', 'moron', 'stupid',
  ],
  REASONS_STAR_PROFILE_ACTIVATE: ['Returned', 'Profile completed', 'Inactivated by mistake', 'Other'],
  REASONS_STAR_PROFILE_INACTIVATE: ['Left the enterprise', 'Own request', 'Outdated profile', 'Other'],
  REASONS_USER_PROFILE_ACTIVATE: ['Returned', 'Identity confirmed', 'Issue resolved', 'Inactivated by mistake', 'Other'],
  REASONS_USER_PROFILE_INACTIVATE: ['Left the enterprise', 'Own request', 'Long inactivity', 'Breach of the rules', 'Duplicate account', 'Other'],
  RELATIONSHIP_TYPES: [
    'Employee', 'Owner', 'Student', 'Parent', 'Father', 'Mother', 'Spouse', 'Son', 'Daughter', 'Brother', 'Sister', 'Guardian', 'Friend',
    'Other',
  ],
  SOCIAL_MEDIAS: ['Facebook', 'Instagram', 'LinkedIn', 'TikTok', 'X', 'YouTube'],
  STAR_PROFILE_STATUSES: ON_OR_OFF,
  TEACHER_STATUSES: ON_OR_OFF,
  USER_PROFILE_STATUSES: ON_OR_OFF,
  USER_ROLES: [
    role('SUPER_ADMIN', 'Super administrator'),
    role('SUB_ADMIN', 'Platform administrator'),
    role('TECH_HELP', 'Technical help'),
    role('ADMIN', 'Administrator'),
    role('ENTERPRISE_ADMIN', 'Enterprise administrator'),
    role('ENTERPRISE_END_USER', 'Member'),
    role('ENTERPRISE_EXTERNAL_USER', 'External user'),
    role('GUEST_USER', 'Guest'),
  ],
  USER_STATUSES: [...ON_OR_OFF, { key: 'DEACTIVATE', text: 'Deactivated' }],
};
