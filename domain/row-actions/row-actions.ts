/*
 * Holds the catalogue of everything a list can offer for a row, as plain data whose array order is
 * the menu order. Each entry joins an action name and a rights key with texts, an icon and, where
 * the row matters, a rule and the answer it must give. Small builders fill in the defaults and
 * bind the member actions to their rules. No rule about a row is evaluated here: that happens when
 * a page's rights, a row and a viewer are brought together. Opposite states are written as two
 * entries that share a rule and differ in the answer they need.
 */
import { getEventViewStatus, getGroupViewStatus } from './member-rules.ts';
import {
  checkTypePublic,
  getEventStatus,
  getResponse,
  getvoteAccess,
  inviteAccess,
  voipCallAccess,
} from './participation-rules.ts';
import { getdownloadStatus, hasReceipt, publishAcces, unpublishAccess } from './publishing-rules.ts';
import { deleteAccess, getActiveStatus, getUserStatus } from './record-rules.ts';
import type { RowRule } from './row-context.ts';
import { isGroup, isLiked, isRead, isSubscribed } from './state-rules.ts';
import { getCheckbox } from './status-switch-rules.ts';
import { getCheckInStatus, getCheckOutStatus, getExtendStatus, getRebookStatus } from './time-rules.ts';

/** Something that can be done with a row of a list. Texts are translation keys, or stand for themselves. */
export interface RowAction {
  /** The action name that the page receives. */
  readonly action: string;
  /** The entry of the page's rights that switches it on. */
  readonly key: string;
  /**
   * Empty for the two switches, which take their wording from states instead. A rule's answer can
   * replace it for one row, as when REBOOK is labelled as a rerun for reports.
   */
  readonly label: string;
  /** The tooltip's parts, joined with blanks. */
  readonly title: readonly string[];
  /** An icon of the free solid set; an entry without one shows its label. */
  readonly icon: string;
  /**
   * Entries with 'switch' come with states, since one label could not describe both positions. A
   * 'tick' has a label like a button.
   */
  readonly control: 'button' | 'switch' | 'tick';
  /** The texts of a switch that is off and of one that is on. */
  readonly states?: readonly [off: string, on: string];
  /** Also stands in the table itself. */
  readonly inTable: boolean;
  /**
   * The answer is compared with when. A rule may also give undefined for a row it does not know,
   * which fits neither true nor false: a record without a status gets neither ACTIVATE nor
   * INACTIVATE. Such rows keep the entry if unlessRefused is set. Without a rule the entry does
   * not depend on an answer.
   */
  readonly rule?: RowRule;
  /** The rule's answer under which the entry is there. */
  readonly when: boolean;
  /** Rows that the rule does not know have the entry too. */
  readonly unlessRefused: boolean;
  /** Shown disabled, not hidden, where the rule refuses. */
  readonly hasInertForm: boolean;
}

/**
 * Ends in an underscore so that a name can follow directly: with EDIT it becomes
 * COMMON_BUTTONS.BUTTON_EDIT. Searching the code for a complete key of this group will therefore
 * miss its uses here. Labels from other groups, such as POSTS or GROUPS, are written out in full.
 */
const COMMON = 'COMMON_BUTTONS.BUTTON_';
/**
 * Second part of the tooltip for actions on a whole record, translated separately from the label
 * before it.
 */
const RECORD = `${COMMON}RECORD`;

/**
 * Builds an entry from defaults, with more spread last so that it can override any of them. The
 * key equals the action unless given, which is how CHECKBOX can also stand under CHECKBOX2. The
 * tooltip repeats the label unless a title is passed, and an empty title leaves it without parts.
 * As when defaults to true, an entry with a rule needs to state it only for the opposite answer.
 */
export const plain = (action: string, label: string, icon: string, more: Partial<RowAction> = {}): RowAction => ({
  action,
  key: action,
  label,
  title: [label],
  icon,
  control: 'button',
  inTable: false,
  when: true,
  unlessRefused: false,
  hasInertForm: false,
  ...more,
});
/** Acts on the record as a whole, and says so. */
export const onRecord = (action: string, label: string, icon: string, more: Partial<RowAction> = {}): RowAction =>
  plain(action, label, icon, { title: [label, RECORD], inTable: true, ...more });

/**
 * The action name serves three purposes: it is sent to the page, it is the rights key, and it
 * selects the rule. Its type is taken from the rule's parameter, so a name that the rule does not
 * accept fails to compile. The label is separate, because accepting a request and accepting an
 * invitation share the text COMMON_BUTTONS.BUTTON_ACCEPT.
 */
const toGroupMember = (action: Parameters<typeof getGroupViewStatus>[0], label: string, icon: string): RowAction =>
  plain(action, COMMON + label, icon, { rule: getGroupViewStatus(action) });
/**
 * Seven of the names used with this builder also occur among the group member entries, with the
 * same key. A page that switches on CANCEL_REQUEST thus enables both, and it is left to the two
 * rules that one row does not get the action twice.
 */
const toEventMember = (action: Parameters<typeof getEventViewStatus>[0], label: string, icon: string): RowAction =>
  plain(action, COMMON + label, icon, { rule: getEventViewStatus(action) });

/**
 * Passed as it is when an entry needs nothing else, and spread in beside a rule otherwise. On
 * entries without a rule it still has an effect: a row marked as disabled shows VIEW greyed out.
 */
const inert = { hasInertForm: true };

/** All that lists offer for a row, in the order of the menu. Each page switches on what its role may use. */
export const rowActions: readonly RowAction[] = [
  onRecord('RESPOND', `${COMMON}RESPOND`, 'reply', inert),
  onRecord('VIEW', `${COMMON}VIEW`, 'eye', inert),
  plain('DOWNLOAD', `${COMMON}DOWNLOAD`, 'download', { rule: getdownloadStatus, unlessRefused: true }),
  onRecord('CREATE', `${COMMON}CREATE`, 'plus', inert),
  onRecord('STATS_CREATE', 'COMMON_BLOCK_TITLES.STATS', 'chart-column', inert),
  onRecord('CHILD_CREATE', `${COMMON}CREATE`, 'sitemap'),
  onRecord('EDIT', `${COMMON}EDIT`, 'pen', { rule: getUserStatus, ...inert }),
  onRecord('SPORT_MANAGER_EDIT', `${COMMON}SPORT_MANAGER_EDIT`, 'user-pen', inert),
  plain('SETTING', `${COMMON}TREASUREHUNT_CLUES`, 'map-location-dot'),
  // Named after the state that the record is in.
  onRecord('ACTIVATE', `${COMMON}INACTIVATE`, 'toggle-on', { rule: getActiveStatus }),
  plain('INACTIVATE', `${COMMON}ACTIVATE`, 'toggle-off', { rule: getActiveStatus, when: false }),
  plain('SUBSCRIBE', `${COMMON}SUBSCRIBE`, 'bell', { rule: isSubscribed, when: false }),
  plain('SUBSCRIBE', `${COMMON}UNSUBSCRIBE`, 'bell-slash', { rule: isSubscribed }),
  plain('REFERRAL_CODES', `${COMMON}REFERRAL_CODES`, 'ticket'),
  plain('RESPOND', 'COMMON_PAGE_TITLES.SURVEY', 'clipboard-question', {
    key: 'RESPONSE',
    title: ['COMMON_PAGE_TITLES.SURVEY', 'SURVEYS.RESPONSE'],
    inTable: true,
    rule: getResponse,
  }),
  plain('VOTE', 'COMMON_PAGE_TITLES.POLL', 'check-to-slot', {
    title: ['COMMON_PAGE_TITLES.POLL', `${COMMON}VOTE`],
    inTable: true,
    rule: getvoteAccess,
  }),
  plain('DONATE', `${COMMON}DONATE`, 'hand-holding-heart'),
  plain('GOALSETTINGS', `${COMMON}GOAL_SETTINGS`, 'bullseye'),

  plain('CHECKBOX', '', '', { control: 'switch', states: ['Activate Record', 'Inactivate Record'], inTable: true }),
  plain('CHECKBOX', '', '', {
    key: 'CHECKBOX2',
    control: 'switch',
    states: ['Enable', 'Disable'],
    inTable: true,
    rule: getCheckbox,
    ...inert,
  }),
  plain('CHECKBOX1', `${COMMON}INVITE_MEMBERS`, '', { control: 'tick', inTable: true }),

  onRecord('READ', `${COMMON}READ`, 'envelope-open', { rule: isRead, when: false }),
  onRecord('PLAY', `${COMMON}PLAY`, 'play'),
  plain('EVENT_PARTICIPANTS', 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT_PARTICIPANTS', 'people-group', {
    title: ['COMMON_PAGE_TITLES.EVENT', 'COMMON_PAGE_TITLES.PARTICIPANTS'],
    inTable: true,
  }),
  plain('TOURNAMENT_PARTICIPANTS', 'COMMON_PAGE_TITLES.TOURNAMENT_PARTICIPANTS', 'users'),
  plain('INVITE', `${COMMON}INVITE_MEMBERS`, 'user-plus', { rule: inviteAccess }),
  plain('REQUEST', `${COMMON}SEND_REQUEST`, 'paper-plane', { rule: checkTypePublic }),
  onRecord('UNREAD', `${COMMON}UNREAD`, 'envelope', { rule: isRead }),
  plain('CANCELLED', `${COMMON}CANCEL`, 'ban', { title: [`${COMMON}CANCEL`, RECORD] }),
  onRecord('PUBLISH', `${COMMON}PUBLISH`, 'upload', { rule: publishAcces, ...inert }),
  plain('LOCATE', `${COMMON}LOCATE`, 'location-dot', { rule: isGroup, when: false }),
  plain('LOCATE', 'GROUPS.GROUP_LOCATE', 'map-location', { rule: isGroup }),
  plain('GROUP_POST', 'GROUPS.GROUP_POST', 'newspaper'),
  onRecord('MASTER_PUBLISH', `${COMMON}MASTER_PUBLISH`, 'cloud-arrow-up'),
  onRecord('ROLLBACK', `${COMMON}ROLLBACK`, 'rotate-left'),
  onRecord('MASTER_ROLLBACK', `${COMMON}MASTER_ROLLBACK`, 'clock-rotate-left'),
  onRecord('DELETE', `${COMMON}DELETE`, 'trash-can', { rule: deleteAccess, ...inert }),
  onRecord('REFRESH', `${COMMON}REFRESH`, 'rotate'),
  plain('MESSAGE', 'COMMON_PAGE_TITLES.MESSAGE', 'message'),
  plain('VOIPCALL', 'COMMON_FIELDS.CALL', 'phone', { title: [], rule: voipCallAccess }),

  toGroupMember('BLOCK', 'BLOCK', 'user-lock'),
  toGroupMember('LEAVE', 'LEAVE', 'right-from-bracket'),
  toGroupMember('REMOVE', 'REMOVE', 'user-minus'),
  toGroupMember('REMOVE_COORDINATOR', 'REMOVE_COORDINATOR', 'user-slash'),
  toGroupMember('MAKE_COORDINATOR', 'MAKE_COORDINATOR', 'user-shield'),
  toGroupMember('CANCEL_REQUEST', 'CANCEL_REQUEST', 'user-xmark'),
  toGroupMember('ACCEPT_REQUEST', 'ACCEPT', 'user-check'),
  toGroupMember('REJECT_REQUEST', 'REJECT', 'user-xmark'),
  toGroupMember('ACCEPT_INVITE', 'ACCEPT', 'user-check'),
  toGroupMember('CANCEL_INVITE', 'CANCEL_INVITE', 'user-xmark'),
  toGroupMember('REJECT_INVITE', 'REJECT', 'user-xmark'),
  toGroupMember('RESEND_INVITE', 'RESEND_INVITE', 'user-clock'),
  toGroupMember('UNBLOCK', 'UNBLOCK', 'unlock'),

  toEventMember('CANCEL_PARTICIPATION', 'CANCEL_PARTICIPATION', 'calendar-minus'),
  toEventMember('CANCEL_REQUEST', 'CANCEL_REQUEST', 'calendar-xmark'),
  toEventMember('ACCEPT_REQUEST', 'ACCEPT', 'calendar-check'),
  toEventMember('REJECT_REQUEST', 'REJECT', 'calendar-xmark'),
  toEventMember('CANCEL_INVITE', 'CANCEL_INVITE', 'calendar-xmark'),
  toEventMember('ACCEPT_INVITE', 'ACCEPT', 'calendar-check'),
  toEventMember('REJECT_INVITE', 'REJECT', 'calendar-xmark'),
  toEventMember('RESEND_INVITE', 'RESEND_INVITE', 'calendar-plus'),
  toEventMember('UNDO', 'UNDO', 'arrow-rotate-left'),
  plain('REJECT', `${COMMON}REJECT`, 'xmark'),

  plain('JOINCALL', `${COMMON}JOIN`, 'phone-volume'),
  plain('SCHEDULECALL', `${COMMON}JOIN`, 'video', { rule: getEventStatus }),
  plain('ARRANGE', `${COMMON}ARRANGE`, 'arrow-down-short-wide'),
  plain('PREVIEW', `${COMMON}PREVIEW`, 'magnifying-glass'),
  plain('CHECKIN', `${COMMON}CHECK_IN`, 'right-to-bracket', { title: [], rule: getCheckInStatus }),
  plain('CHECKOUT', `${COMMON}CHECK_OUT`, 'right-from-bracket', { title: [], rule: getCheckOutStatus }),
  plain('EXTEND', `${COMMON}EXTEND`, 'hourglass-half', { title: [], rule: getExtendStatus }),
  plain('REBOOK', `${COMMON}COPY`, 'copy', { rule: getRebookStatus }),
  plain('GENERATE', `${COMMON}GENERATE`, 'gears', { title: [] }),
  plain('DOWNLOAD', `${COMMON}DOWNLOAD_RECEIPT`, 'receipt', { rule: hasReceipt }),
  onRecord('APPROVE', `${COMMON}APPROVE`, 'check', inert),
  onRecord('APPROVAL', `${COMMON}APPROVE`, 'check-double'),
  plain('ATHLETE_APPROVE', `${COMMON}ATHLETE_APPROVE`, 'person-running'),
  plain('COACH_APPROVE', `${COMMON}COACH_APPROVE`, 'chalkboard-user'),
  plain('REPLY', `${COMMON}RESPOND`, 'reply-all'),
  plain('LUMORABOARD', 'COMMON_PAGE_TITLES.LUMORA_BOARD', 'gamepad'),
  plain('WEBDASHBOARD', 'COMMON_PAGE_TITLES.WEB_DASHBOARD', 'gauge-high'),
  plain('JOIN_CALL', `${COMMON}JOIN`, '', { inTable: true }),
  plain('DIGITAL_PLAY', `${COMMON}PLAY`, 'circle-play'),
  plain('UNLIKE', 'DIGITAL_ASSETS.UN_LIKE', 'thumbs-down', { rule: isLiked }),
  plain('LIKE', 'POSTS.POST_LIKE', 'thumbs-up', { rule: isLiked, when: false }),
  plain('SHARE', 'POSTS.POST_SHARE', 'share-nodes'),
  plain('COMMENT', 'POSTS.POST_COMMENTS', 'comment'),
  onRecord('DIGITAL_ASSETS_PUBLISH', 'DIGITAL_ASSETS.UN_PUBLISH', 'eye-slash', { rule: unpublishAccess }),
  onRecord('DIGITAL_ASSETS_PUBLISH', `${COMMON}PUBLISH`, 'upload', { rule: publishAcces }),
  plain('DOWNLOAD', `${COMMON}DOWNLOAD`, 'file-arrow-down', {
    key: 'DOWNLOAD_REPORT',
    rule: getdownloadStatus,
    unlessRefused: true,
  }),
  plain('EMAIL', 'COMMON_FIELDS.EMAIL', 'at'),
  plain('SPONSOR_CAMPAIGN_CONFIG', 'SPONSOR_CAMPAIGN_CONFIGURATIONS.CONFIGURATIONS', 'sliders'),
];
