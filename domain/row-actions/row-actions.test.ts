/*
 * Checks which actions a row offers to a given viewer, going through actionsFor with the real
 * catalogue and rules. Fixtures describe a favourable row of each sort, and the cases spread them
 * into new objects with a few fields changed, so no case alters another's data. Every viewer
 * shares one fixed clock, which makes the time limits exact. The tables compare active entries by
 * key, while the later tests look at texts, disabled entries and repeated keys.
 */
import { describe, expect, test } from 'vitest';
import { actionsFor } from './offered-actions.ts';
import { rowActions } from './row-actions.ts';
import type { RowContext } from './row-context.ts';

/**
 * The viewer's profile id throughout. Rows carry it as a number, as the string '7' or wrapped in
 * an object with _id, and each form has to be recognised as the viewer.
 */
const ME = 7;
/**
 * Base viewer, an end user looking at the enterprise they belong to, with calls and rights
 * switched on. The viewers below change little of it, so a different result can be traced to that
 * change. The fixed time keeps the cases independent of the day they run on.
 */
const member: RowContext = {
  me: ME,
  role: 'ENTERPRISE_END_USER',
  enterpriseId: 3,
  selectedEnterpriseId: 3,
  now: new Date('2026-03-10T12:00:00Z'),
  voiceCalling: true,
  // Grants any right asked for, so a refusal under this viewer comes from the row, the role or the
  // time.
  can: () => true,
};
/**
 * Differs from the member in role alone, and stays in enterprise 3.
 */
const admin = { ...member, role: 'ENTERPRISE_ADMIN' };
/**
 * Both enterprise ids move to 0 along with the role. The same 0 marks the platform as seller in
 * the live event case further down.
 */
const platform = { ...member, role: 'SUPER_ADMIN', enterpriseId: 0, selectedEnterpriseId: 0 };
/**
 * Keeps enterprise 0 but loses the administrator role. The poll and enterprise cases expect
 * nothing for this viewer, which shows that the enterprise id alone does not give the platform's
 * powers.
 */
const platformGuest = { ...platform, role: 'GUEST_USER' };
/**
 * Refuses every right while the role stays. Checking in, extending a poll and answering a survey
 * then disappear, but the organizer's EDIT and DELETE on their own survey remain, as they don't
 * rest on these rights.
 */
const withoutRights = { ...member, can: () => false };
/**
 * Turns off voice calling alone, so VOIPCALL should be the one action that a group loses.
 */
const silent = { ...member, voiceCalling: false };

/**
 * One second either side of the viewer's clock, and the exact instant. Equality is the case to
 * watch: a poll that starts at NOW has begun, a poll that ends at NOW is over, and an absence that
 * starts at NOW can no longer be deleted by a member.
 */
const [BEFORE, NOW, AFTER] = ['2026-03-10T11:59:59Z', '2026-03-10T12:00:00Z', '2026-03-10T12:00:01Z'];

/** Which of the asked actions a page offers that switches all of them on. */
function offered(row: object, who: RowContext, asked: string): string {
  // Each asked key is switched on as a page's rights would do it. The result follows the order of
  // the catalogue, not of the question: asking 'PUBLISH READ UNREAD' for an own notification gives
  // 'READ PUBLISH'.
  const keys = asked.split(' ');
  // Disabled entries are dropped, so an EDIT that is shown without effect counts as not offered.
  // Keys are reported instead of action names because CHECKBOX and CHECKBOX2 send the same action.
  return actionsFor(Object.fromEntries(keys.map((key) => [key, true])))(row, who)
    .filter(({ isInert }) => !isInert)
    .map(({ entry }) => entry.key)
    .join(' ');
}

/**
 * Takes the organizer's id in either form that rows use. The group and event fixtures pass an
 * object with _id, the project and hunt rows a bare number.
 */
const by = (user_profile_id: unknown) => ({ organizer: { user_profile_id } });
const mine = by({ _id: ME });
/**
 * Id 8 belongs to none of the viewers, so any right over such a row must come from a role, a
 * registration or the row's own flags.
 */
const theirs = by({ _id: 8 });
/**
 * The viewer stands second among the coordinators, so a rule that looked at the first one alone
 * would fail here. The organizer is still 8, which separates a coordinator's rights from an
 * organizer's: such an event can be edited and extended, but gives no CHECKIN.
 */
const coordinated = { ...theirs, coordinators: [{ user_profile_id: 5 }, { user_profile_id: ME }] };
/**
 * Ticket rows hold these flags in their status, where most other rows hold a lookup object or a
 * plain string.
 */
const open = { is_closed: false, is_canceled: false };
/**
 * Lies wholly before noon. It has to be spread after an event to replace both of its times.
 */
const over = { start_datetime: '2026-03-10T10:00:00Z', end_datetime: '2026-03-10T11:00:00Z' };
/**
 * Gives the object shape in which rows carry a named state, so cases can vary the name and its
 * letter case.
 */
const lookup = (lookup_name: string) => ({ lookup_name });

/**
 * The viewer holds this reservation but 8 created it, so the two roles can be told apart. With the
 * end one second ahead and no check-in, the holder gets CHECKIN and EXTEND. Swapping the two ids
 * leaves EXTEND alone, so checking in belongs to the holder and not to the creator.
 */
const reservation = {
  page_name: 'Reservations',
  created_by: 8,
  reserved_by: { user_profile_id: ME },
  extended_end_datetime: AFTER,
};
/**
 * Sets the state name and the time together. The time is what ends the waiting state, after which
 * CHECKOUT takes the place of CHECKIN and EXTEND.
 */
const checkedIn = { reservation_status: lookup('CHECKED_IN'), check_in_datetime: BEFORE };
/**
 * Closed while the end is still one second ahead, so REBOOK here must come from the flag and not
 * from the clock.
 */
const closed = { reservation_status: lookup('CLOSED'), is_closed: true };
/**
 * Written in menu order, as the expected strings are.
 */
const TIMES = 'CHECKIN CHECKOUT EXTEND REBOOK';

/**
 * Everything speaks for the viewer: organizer, active state and all five server flags. The cases
 * then take one thing away. Without the flags even the organizer gets nothing, and a group that
 * stems from an event refuses the platform too.
 */
const group = {
  ...mine,
  page_name: 'Groups',
  group_status: lookup('ACTIVE'),
  actions: { activate_status: true, invite_status: true, delete_status: true, call_status: true, request_status: true },
};
/**
 * In menu order, so the full set can serve as its own expected value for the viewer's group.
 */
const GROUP = 'EDIT INVITE REQUEST DELETE VOIPCALL';

/**
 * Has just begun at noon, runs until 13:00 and takes registrations until 12:30, so checking in,
 * registering and extending are all open at once. CHECKOUT and REBOOK are absent until the viewer
 * has checked in or the event is over.
 */
const event = {
  ...mine,
  page_name: 'Events',
  is_enabled: true,
  invite_all: false,
  event_location_type: lookup('ONLINE'),
  privacy_type: lookup('Public'),
  start_datetime: NOW,
  end_datetime: '2026-03-10T13:00:00Z',
  registration_close_datetime: '2026-03-10T12:30:00Z',
};
/**
 * An active registration lets somebody other than the organizer check in, and takes REQUEST away.
 * A bare _id without the status field is used in another case and is enough to remove REQUEST.
 */
const registered = { _id: 1, registration_status_field: 'is_active' };
/**
 * Asked in full by most event cases, so they also prove which actions are absent.
 */
const EVENT = 'EDIT INVITE REQUEST SCHEDULECALL CHECKIN CHECKOUT EXTEND REBOOK';
/**
 * The same data under another list name, so a differing result comes from the rules for that list.
 * The organizer's REQUEST, for one, is gone.
 */
const live = { ...event, page_name: 'LiveEvents' };

/**
 * Belongs to another and runs for the one second from NOW to AFTER. As it has already begun, EDIT
 * is closed even to its organizer, who gets it back when the start is moved to AFTER.
 */
const poll = {
  ...theirs,
  page_name: 'Polls',
  start_datetime: NOW,
  end_datetime: AFTER,
  pollVoteEnable: true,
  is_enabled: true,
  is_canceled: false,
};
/**
 * VOTE depends on the viewer's open vote, the others on running the poll. An administrator loses
 * CHECKBOX2 once the poll has ended, while the platform keeps it.
 */
const POLL = 'EDIT VOTE CHECKBOX2 DELETE EXTEND';
/**
 * Keeps the poll's owner, times and flags. Setting surveyVoteEnable to false removes RESPONSE
 * although pollVoteEnable is still true, so the two flags must not be mixed up. One response is
 * enough to stop editing, while deleting stays possible during the run.
 */
const survey = {
  ...poll,
  page_name: 'Surveys',
  surveyVoteEnable: true,
  count_responses: 0,
};
/**
 * RESPONSE is the key of the entry whose action is RESPOND. Asking for RESPOND would switch on a
 * different entry.
 */
const SURVEY = 'EDIT RESPONSE CHECKBOX2 DELETE EXTEND';

/**
 * Uses the bare id for the organizer. Extending a hunt is left to its organizer once it has begun:
 * the platform is refused on a hunt of 8.
 */
const hunt = { ...by(ME), page_name: 'TreasureHunts', start_datetime: NOW, end_datetime: AFTER };

/**
 * Carries no is_published, so it stands for an unpublished asset until a case adds the flag.
 */
const media = { page_name: 'digitalassets', created_by: { _id: ME }, is_downloadable: true };

// Time limits are tested on both sides. An event at 12:12 with a window of 15 minutes opens for
// check-in at 11:57, so noon is late enough, while one at 12:01 without a window is still closed.
// For tournament participants the last day counts: day 5 of 5 keeps the switch, day 6 of 5 loses
// it.
describe('what is offered', () => {
  // Columns are the case's name, the row, the viewer, the keys asked for and the keys expected. An
  // empty expectation means that nothing usable is offered, though disabled entries may still be
  // shown. The row named 'constructor' guards the lookup by list name: it must be treated as an
  // unlisted kind and not find a property that every object inherits.
  test.each<[string, object, RowContext, string, string]>([
    ['an active record', { status: lookup('Active') }, member, 'ACTIVATE INACTIVATE', 'ACTIVATE'],
    ['an inactive record', { status: lookup('INACTIVE') }, member, 'ACTIVATE INACTIVATE', 'INACTIVATE'],
    ['a deactivated record', { status: lookup('DEACTIVATE') }, member, 'ACTIVATE INACTIVATE', 'INACTIVATE'],
    ['a record without a status', {}, member, 'ACTIVATE INACTIVATE', ''],
    ['my project', { ...by(ME), page_name: 'projects' }, member, 'EDIT ACTIVATE INACTIVATE', 'EDIT ACTIVATE'],
    ["another's project", { ...by(8), page_name: 'projects' }, member, 'EDIT ACTIVATE INACTIVATE', 'INACTIVATE'],
    [
      'a project, to the platform',
      { ...by(8), page_name: 'projects' },
      platform,
      'EDIT ACTIVATE INACTIVATE',
      'EDIT INACTIVATE',
    ],
    [
      'a record of any list',
      { page_name: 'constructor' },
      member,
      'VIEW EDIT DELETE INVITE REQUEST PUBLISH DOWNLOAD',
      'VIEW DOWNLOAD EDIT DELETE',
    ],

    ['my reservation', reservation, member, TIMES, 'CHECKIN EXTEND'],
    [
      'one that I made for another',
      { ...reservation, created_by: ME, reserved_by: { user_profile_id: 8 } },
      member,
      TIMES,
      'EXTEND',
    ],
    ['one of others', { ...reservation, reserved_by: { user_profile_id: 8 } }, member, `${TIMES} DELETE`, ''],
    [
      'one of others, to an administrator',
      { ...reservation, reserved_by: {} },
      admin,
      `${TIMES} DELETE`,
      'DELETE CHECKIN EXTEND',
    ],
    ['checked in', { ...reservation, ...checkedIn }, member, TIMES, 'CHECKOUT'],
    ['checked out', { ...reservation, ...checkedIn, ...closed, check_out_datetime: BEFORE }, member, TIMES, 'REBOOK'],
    ['lapsed', { ...reservation, ...closed }, member, TIMES, 'REBOOK'],
    ['past its end', { ...reservation, extended_end_datetime: BEFORE }, member, TIMES, 'REBOOK'],
    [
      'checked in and past its end',
      { ...reservation, ...checkedIn, extended_end_datetime: BEFORE },
      member,
      TIMES,
      'REBOOK',
    ],
    ['called off', { ...reservation, is_canceled: true, extended_end_datetime: BEFORE }, member, TIMES, ''],

    ['my group', group, member, GROUP, GROUP],
    ["another's group", { ...group, ...theirs }, member, GROUP, 'INVITE REQUEST VOIPCALL'],
    ['a group of an event', { ...group, source_page: { page_name: 'EVENTS' } }, platform, GROUP, ''],
    ['an inactive group', { ...group, group_status: lookup('INACTIVE') }, member, GROUP, 'EDIT DELETE'],
    ['a group that the server keeps closed', { ...group, actions: {} }, member, GROUP, ''],
    ['a group without calls', group, silent, GROUP, 'EDIT INVITE REQUEST DELETE'],
    [
      'a group, from another enterprise',
      group,
      { ...member, selectedEnterpriseId: 4 },
      GROUP,
      'EDIT INVITE REQUEST DELETE',
    ],

    ['my event', event, member, EVENT, 'EDIT INVITE REQUEST SCHEDULECALL CHECKIN EXTEND'],
    [
      'an event that I coordinate',
      { ...event, ...coordinated },
      member,
      EVENT,
      'EDIT INVITE REQUEST SCHEDULECALL EXTEND',
    ],
    ["another's event", { ...event, ...theirs }, member, EVENT, 'REQUEST SCHEDULECALL'],
    [
      'one that its people have left',
      { ...event, ...theirs, is_left: true },
      admin,
      EVENT,
      'EDIT INVITE REQUEST SCHEDULECALL EXTEND',
    ],
    [
      'one that I am registered for',
      { ...event, ...theirs, eventRegistrationData: registered },
      member,
      EVENT,
      'SCHEDULECALL CHECKIN',
    ],
    [
      'one that I am at',
      {
        ...event,
        ...theirs,
        eventRegistrationData: { ...registered, check_in_datetime: BEFORE },
      },
      member,
      EVENT,
      'SCHEDULECALL CHECKOUT',
    ],
    ['one that begins in a minute', { ...event, start_datetime: '2026-03-10T12:01:00Z' }, member, 'CHECKIN', ''],
    [
      'one that lets people in fifteen minutes early',
      {
        ...event,
        start_datetime: '2026-03-10T12:12:00Z',
        facility: { facility_id: 1, facility_name: 'Hall' },
        settings: { early_checkin_window_in_mins: 15 },
      },
      member,
      'CHECKIN',
      'CHECKIN',
    ],
    ['one that the role can not check in to', event, withoutRights, 'CHECKIN', ''],
    ['my event when it is over', { ...event, ...over }, member, EVENT, 'EDIT REBOOK'],
    ['my event when it was called off', { ...event, is_canceled: true }, member, EVENT, 'EDIT'],
    ['an event that all are invited to', { ...event, invite_all: true }, member, 'INVITE REQUEST', ''],
    ['an event asked for already', { ...event, eventRegistrationData: { _id: 1 } }, member, 'INVITE REQUEST', 'INVITE'],
    ['a private event', { ...event, privacy_type: lookup('PRIVATE') }, member, 'INVITE REQUEST', 'INVITE'],
    ['an event at a place', { ...event, event_location_type: lookup('ON_SITE') }, member, 'SCHEDULECALL', ''],
    ['an event without its fields', { page_name: 'Events' }, platform, EVENT, ''],

    ['my live event', live, member, EVENT, 'EDIT INVITE SCHEDULECALL CHECKIN EXTEND'],
    ["another's live event", { ...live, ...theirs }, member, 'INVITE SCHEDULECALL CHECKIN EXTEND', 'SCHEDULECALL'],
    [
      'a live event, to an administrator',
      { ...live, ...theirs },
      admin,
      'INVITE CHECKIN EXTEND',
      'INVITE CHECKIN EXTEND',
    ],
    [
      'a live event that I am registered for',
      { ...live, ...theirs, eventRegistrationData: registered },
      member,
      'CHECKIN CHECKOUT',
      'CHECKIN',
    ],
    [
      'a live event that I am at',
      {
        ...live,
        ...theirs,
        eventRegistrationData: { ...registered, check_in_datetime: BEFORE },
      },
      member,
      'CHECKIN CHECKOUT',
      'CHECKOUT',
    ],
    [
      'a live event on sale',
      { ...event, ...theirs, page_name: 'BuyLiveEvents', enterprise: { enterprise_id: 3 } },
      member,
      'REQUEST',
      'REQUEST',
    ],
    [
      'my live event on sale',
      { ...event, page_name: 'BuyLiveEvents', enterprise: { enterprise_id: 3 } },
      member,
      'REQUEST',
      '',
    ],
    [
      "the platform's live event on sale",
      { ...event, ...theirs, page_name: 'BuyLiveEvents', enterprise: { enterprise_id: 0 } },
      member,
      'REQUEST',
      '',
    ],
    ['tickets on sale', { page_name: 'BuyTickets', status: open }, member, 'REQUEST DOWNLOAD', 'REQUEST'],
    [
      'tickets of an event that is over',
      { page_name: 'BuyTickets', status: { ...open, is_closed: true } },
      member,
      'REQUEST',
      '',
    ],
    ['tickets asked for', { page_name: 'RequestedTickets', status: open }, member, 'REQUEST DOWNLOAD', ''],
    ['tickets that I have', { page_name: 'EventTickets', status: open }, member, 'DOWNLOAD', 'DOWNLOAD'],

    ["another's poll", poll, member, POLL, 'VOTE'],
    ['my poll that has begun', { ...poll, ...mine }, member, POLL, 'VOTE CHECKBOX2 DELETE EXTEND'],
    ['my poll before it begins', { ...poll, ...mine, start_datetime: AFTER }, member, POLL, 'EDIT CHECKBOX2 DELETE'],
    ['my poll at its end', { ...poll, ...mine, end_datetime: NOW }, member, POLL, 'CHECKBOX2 DELETE'],
    ['a poll after its end, to an administrator', { ...poll, end_datetime: BEFORE }, admin, POLL, 'DELETE'],
    ['a poll after its end, to the platform', { ...poll, end_datetime: BEFORE }, platform, POLL, 'CHECKBOX2 DELETE'],
    ['a poll, to a guest of the platform', poll, platformGuest, 'EDIT CHECKBOX2 DELETE', ''],
    ['a poll that was called off, to an administrator', { ...poll, is_canceled: true }, admin, POLL, 'DELETE'],
    ['a poll that is switched off', { ...poll, is_enabled: false }, admin, POLL, 'CHECKBOX2 DELETE'],
    ['a poll that I have voted in', { ...poll, pollVoteEnable: false }, member, POLL, ''],
    ['a poll, without the right to extend', { ...poll, ...mine }, withoutRights, 'EXTEND', ''],

    ["another's survey", survey, member, SURVEY, 'RESPONSE'],
    ['a survey that I have answered', { ...survey, surveyVoteEnable: false }, member, SURVEY, ''],
    [
      'a survey, without the right to respond',
      { ...survey, ...mine },
      withoutRights,
      SURVEY,
      'EDIT CHECKBOX2 DELETE EXTEND',
    ],
    ['a survey with answers', { ...survey, count_responses: 1 }, admin, SURVEY, 'RESPONSE CHECKBOX2 DELETE EXTEND'],
    ['a closed survey, to an administrator', { ...survey, end_datetime: BEFORE }, admin, 'CHECKBOX2 DELETE', ''],
    ['my closed survey', { ...survey, ...mine, end_datetime: BEFORE }, member, 'CHECKBOX2 DELETE', 'CHECKBOX2'],

    ['my facility', { page_name: 'Facilities', created_by: String(ME) }, member, 'EDIT DELETE', 'EDIT DELETE'],
    ["another's facility", { page_name: 'Facilities', created_by: { _id: 8 } }, member, 'EDIT DELETE', ''],
    ["another's facility, to an administrator", { page_name: 'Facilities' }, admin, 'EDIT DELETE', 'EDIT DELETE'],

    ['my own account', { page_name: 'Users', userProfileId: ME }, admin, 'EDIT', ''],
    ["another's account", { page_name: 'Users', userProfileId: 8 }, admin, 'EDIT', 'EDIT'],
    ["another's account, to a member", { page_name: 'Users', userProfileId: 8 }, member, 'EDIT', ''],
    [
      'a person to call',
      { page_name: 'USERS', _id: 8, status: lookup('ACTIVE') },
      member,
      'EDIT VOIPCALL',
      'EDIT VOIPCALL',
    ],
    ['myself', { page_name: 'USERS', _id: ME, status: lookup('ACTIVE') }, member, 'VOIPCALL', ''],
    ['a person who has left', { page_name: 'USERS', _id: 8, status: lookup('DEACTIVATE') }, member, 'VOIPCALL', ''],
    ['a person, without calls', { page_name: 'USERS', _id: 8, status: lookup('ACTIVE') }, silent, 'VOIPCALL', ''],
    [
      'a child enterprise',
      { page_name: 'ENTERPRISES', _id: 4, parent_enterprise_id: { _id: 3 } },
      admin,
      'EDIT',
      'EDIT',
    ],
    ['the own enterprise', { page_name: 'ENTERPRISES', _id: 3, parent_enterprise_id: { _id: 1 } }, admin, 'EDIT', ''],
    ['an enterprise, to the platform', { page_name: 'ENTERPRISES', _id: 3 }, platform, 'EDIT', 'EDIT'],
    ['an enterprise, to a guest of the platform', { page_name: 'ENTERPRISES', _id: 3 }, platformGuest, 'EDIT', ''],

    ['an approved effort log', { page_name: 'Effort Logs', status: lookup('APPROVED') }, admin, 'DELETE', ''],
    ['a submitted effort log', { page_name: 'Effort Logs', status: lookup('SUBMITTED') }, member, 'DELETE', 'DELETE'],
    ['an absence to come', { page_name: 'ABSENCE', start: AFTER }, member, 'DELETE', 'DELETE'],
    ['an absence that has begun', { page_name: 'ABSENCE', start: NOW }, member, 'DELETE', ''],
    ['an absence that has begun, to an administrator', { page_name: 'ABSENCE', start: NOW }, admin, 'DELETE', 'DELETE'],
    [
      'an absence to come, to a guest',
      { page_name: 'ABSENCE', start: AFTER },
      { ...member, role: 'GUEST_USER' },
      'DELETE',
      '',
    ],

    ['my treasure hunt', hunt, member, 'EXTEND', 'EXTEND'],
    ['my treasure hunt before it begins', { ...hunt, start_datetime: AFTER }, member, 'EXTEND', ''],
    ["another's treasure hunt", { ...hunt, ...by(8) }, platform, 'EXTEND', ''],
    [
      'a clue before the hunt',
      { page_name: 'TreasureHuntsClues', status: 'YET_TO_START' },
      member,
      'DELETE CHECKBOX2',
      'CHECKBOX2 DELETE',
    ],
    [
      'a clue during the hunt',
      { page_name: 'TreasureHuntsClues', status: 'IN_PROGRESS' },
      member,
      'DELETE CHECKBOX2',
      '',
    ],
    [
      'a player before the tournament',
      { page_name: 'TournamentEventMembers', status: 'YET_TO_START' },
      member,
      'DELETE',
      'DELETE',
    ],
    ['a player afterwards', { page_name: 'TournamentEventMembers', status: 'CLOSED' }, member, 'DELETE', ''],
    [
      'a participant on the last day',
      { page_name: 'TournamentEventParticipants', tournamentEventCurrentDate: 5, tournamentEventEndDate: 5 },
      member,
      'CHECKBOX2',
      'CHECKBOX2',
    ],
    [
      'a participant afterwards',
      { page_name: 'TournamentEventParticipants', tournamentEventCurrentDate: 6, tournamentEventEndDate: 5 },
      member,
      'CHECKBOX2',
      '',
    ],
    [
      'a participant of a called off event',
      {
        page_name: 'TournamentEventParticipants',
        tournamentEventCurrentDate: 5,
        tournamentEventEndDate: 5,
        tournamentEventStatus: 'CANCELED',
      },
      member,
      'CHECKBOX2',
      '',
    ],
    [
      'an enterprise with the sport',
      { page_name: 'SportManager', sportsManagerObj: { sport_id: 1 } },
      member,
      'CHECKBOX2',
      'CHECKBOX2',
    ],
    ['an enterprise without the sport', { page_name: 'SportManager' }, member, 'CHECKBOX2', ''],
    ['a pay profile', { page_name: 'Work Payprofiles', isEnabled: true }, member, 'CHECKBOX2', 'CHECKBOX2'],
    [
      'a pay profile that is switched off',
      { page_name: 'Work Payprofiles', isEnabled: false },
      member,
      'CHECKBOX2',
      '',
    ],
    [
      'a switch that the row frees',
      { page_name: 'Work Payprofiles', isEnabled: false, isStatusEditable: true },
      member,
      'CHECKBOX2',
      'CHECKBOX2',
    ],
    ['a switch that the row locks', { isStatusEditable: false }, platform, 'CHECKBOX CHECKBOX2', 'CHECKBOX'],

    [
      'my notification',
      { page_name: 'Notifications', user_profile_id: ME },
      member,
      'PUBLISH READ UNREAD',
      'READ PUBLISH',
    ],
    [
      'my published notification',
      { page_name: 'Notifications', user_profile_id: ME, is_published: true, read_status: lookup('READ') },
      member,
      'PUBLISH READ UNREAD',
      'UNREAD',
    ],
    [
      'a notification just marked unread',
      { read_status: lookup('READ'), read_statusvalue: false },
      member,
      'READ UNREAD',
      'READ',
    ],
    ['a drafted e-mail', { page_name: 'email', email_status: lookup('DRAFT') }, member, 'PUBLISH', 'PUBLISH'],
    ['a sent e-mail', { page_name: 'email', email_status: lookup('SENT') }, member, 'PUBLISH', ''],
    ['a folder never published', { page_name: 'datapublish', last_synced_date: BEFORE }, member, 'PUBLISH', 'PUBLISH'],
    [
      'a folder with news',
      { page_name: 'datapublish', last_synced_date: AFTER, original_last_published_date: NOW },
      member,
      'PUBLISH',
      'PUBLISH',
    ],
    [
      'a folder without news',
      { page_name: 'datapublish', last_synced_date: NOW, original_last_published_date: NOW },
      member,
      'PUBLISH',
      '',
    ],
    ['a folder never synced', { page_name: 'datapublish' }, member, 'PUBLISH', ''],
    [
      'a finished report',
      { page_name: 'Report_submissions', status: lookup('COMPLETED') },
      member,
      'DOWNLOAD_REPORT REBOOK',
      'REBOOK DOWNLOAD_REPORT',
    ],
    [
      'a running report',
      { page_name: 'Report_submissions', status: lookup('RUNNING') },
      member,
      'DOWNLOAD_REPORT REBOOK',
      '',
    ],
    ['a report without a state', { page_name: 'Report_submissions' }, member, 'DOWNLOAD_REPORT REBOOK', 'REBOOK'],
    ['a payroll', { page_name: 'workPayroll' }, member, 'DOWNLOAD', 'DOWNLOAD'],
    [
      'a school that I follow',
      { isSubscribed: true, userProfileStatus: lookup('ACTIVE') },
      member,
      'SUBSCRIBE',
      'SUBSCRIBE',
    ],
  ])('%s', (_what, row, who, asked, expected) => {
    // Compares the whole joined string, so an extra action, a lost one or a changed menu order
    // fails the case.
    expect(offered(row, who, asked)).toBe(expected);
  });

  // The keys of all group member entries, asked for in every case below. Several are also keys of
  // event member entries, so a group row must not satisfy the event rules as well, or a key would
  // come out twice.
  const MEMBERS =
    'BLOCK LEAVE REMOVE REMOVE_COORDINATOR MAKE_COORDINATOR CANCEL_REQUEST ACCEPT_REQUEST REJECT_REQUEST ACCEPT_INVITE CANCEL_INVITE REJECT_INVITE RESEND_INVITE UNBLOCK';
  // A row of a group's member list. The person is 8 unless a case passes the viewer's id to test
  // what people may do with their own membership.
  const ofGroup = (membership_status: string, user_profile_id = 8) => ({
    membership_status,
    user_profile: { user_profile_id },
  });
  // The group that the member list belongs to, with its organizer given as a bare id.
  const ledBy = (user_profile_id: number) => ({ organizer: { user_profile_id }, group_status: lookup('ACTIVE') });
  // The other organizer is 9, distinct from the viewer 7 and the default member 8, so no row is by
  // accident the organizer's own.
  const [myGroup, anothersGroup] = [ledBy(ME), ledBy(9)];
  // Columns are the name, the member's row, the group and the expected keys. The status picks the
  // set of moves, and who looks at it picks the side: for is_requested the organizer accepts or
  // rejects, while the asker may cancel. Organizers can't leave their own group, and nobody is
  // blocked or removed from the group of all, though a coordinator can be named there.
  test.each<[string, object, object, string]>([
    ['a member of my group', ofGroup('is_active'), myGroup, 'BLOCK REMOVE MAKE_COORDINATOR'],
    [
      'a coordinator of my group',
      { ...ofGroup('is_active'), is_coordinator: true },
      myGroup,
      'BLOCK REMOVE REMOVE_COORDINATOR',
    ],
    ['a member of the group of all', ofGroup('is_active'), { ...myGroup, is_everyone: true }, 'MAKE_COORDINATOR'],
    ['myself in my group', ofGroup('is_active', ME), myGroup, ''],
    ["myself in another's group", ofGroup('is_active', ME), anothersGroup, 'LEAVE'],
    ['myself where nobody may leave', ofGroup('is_active', ME), { ...anothersGroup, is_mandatory: true }, ''],
    ["a member of another's group", ofGroup('is_active'), anothersGroup, ''],
    ['who asks to join my group', ofGroup('is_requested'), myGroup, 'ACCEPT_REQUEST REJECT_REQUEST'],
    ['my request', ofGroup('is_requested', ME), anothersGroup, 'CANCEL_REQUEST'],
    ['my invitation', ofGroup('is_invited', ME), anothersGroup, 'ACCEPT_INVITE REJECT_INVITE'],
    ['who is invited to my group', ofGroup('is_invited'), myGroup, 'CANCEL_INVITE'],
    ['who declined', ofGroup('is_rejected'), myGroup, 'RESEND_INVITE'],
    ['who is blocked', ofGroup('is_blocked'), myGroup, 'UNBLOCK'],
  ])('to %s', (_who, row, parent, expected) => {
    // The group travels in the context as parent, not in the row, because the row tells nothing
    // about who leads the group.
    expect(offered(row, { ...member, parent }, MEMBERS)).toBe(expected);
  });

  // The keys of the event member entries in menu order. CANCEL_INVITE comes before ACCEPT_INVITE
  // here, the other way round than for groups.
  const MOVES =
    'CANCEL_PARTICIPATION CANCEL_REQUEST ACCEPT_REQUEST REJECT_REQUEST CANCEL_INVITE ACCEPT_INVITE REJECT_INVITE RESEND_INVITE UNDO';
  // Event rows name their status in a different field from group rows, which is what separates the
  // two sets of entries sharing a key.
  const ofEvent = (registration_status_field: string, user_profile_id = 8) => ({
    registration_status_field,
    user_profile: { user_profile_id },
  });
  // Lies a day after the viewer's clock, so the moves are still open. The viewer has no part in
  // running it.
  const toCome = { ...theirs, start_datetime: '2026-03-11T10:00:00Z', end_datetime: '2026-03-11T11:00:00Z' };
  // The viewer's organizer field must be spread last, otherwise 8 would remain the organizer.
  const myEvent = { ...toCome, ...mine };
  // Cases pair a registration with its event. UNDO needs the viewer's own refusal of an
  // invitation, marked by rejected_from. The same rejected status without that mark means that the
  // viewer's request was turned down, and offers nothing. Once the event is over, even its
  // organizer has no moves left.
  test.each<[string, object, object, string]>([
    ['my part in an event', ofEvent('is_active', ME), toCome, 'CANCEL_PARTICIPATION'],
    ['my request for an event', ofEvent('is_requested', ME), toCome, 'CANCEL_REQUEST'],
    ["another's request for my event", ofEvent('is_requested'), myEvent, 'ACCEPT_REQUEST REJECT_REQUEST'],
    ['my invitation to an event', ofEvent('is_invited', ME), toCome, 'ACCEPT_INVITE REJECT_INVITE'],
    [
      'an invitation to an event that I coordinate',
      ofEvent('is_invited'),
      { ...toCome, ...coordinated },
      'CANCEL_INVITE',
    ],
    ['my refusal', { ...ofEvent('is_rejected', ME), rejected_from: 'is_invited' }, toCome, 'UNDO'],
    ['a refusal of my request', ofEvent('is_rejected', ME), toCome, ''],
    ['a refusal of my event', ofEvent('is_rejected'), myEvent, 'RESEND_INVITE'],
    ['somebody who has left my event', ofEvent('is_canceled'), myEvent, 'RESEND_INVITE'],
    ['a member of an event that is over', ofEvent('is_active'), { ...myEvent, ...over }, ''],
  ])('to %s', (_who, row, parent, expected) => {
    // Viewed as the plain member each time, so organizer and coordinator rights come from the
    // parent event alone.
    expect(offered(row, { ...member, parent }, MOVES)).toBe(expected);
  });
});

/**
 * Reports action, label and joined tooltip for the base member. Unlike the helper above it keeps
 * disabled entries and marks them with a fourth element. Active ones have three elements, so an
 * exact comparison also proves that an entry is usable.
 */
const entriesOf = (row: object, ...keys: string[]) =>
  actionsFor(Object.fromEntries(keys.map((key) => [key, true])))(row, member).map(
    ({ entry, title, label, isInert }) => [entry.action, label, title.join(' '), ...(isInert ? ['inert'] : [])],
  );

// Texts come from the catalogue unless the rule's answer brings its own, so both sources are
// covered here.
test('some entries are titled after the row', () => {
  // Spelt out again on purpose of comparison: a changed key in the catalogue or the rule then
  // shows up as a failure.
  const RECORD = 'COMMON_BUTTONS.BUTTON_RECORD';
  // The action is named after the present state while the texts name what a click will do, hence
  // ACTIVATE with an inactivating label.
  expect(entriesOf({ status: lookup('ACTIVE') }, 'ACTIVATE')).toEqual([
    ['ACTIVATE', 'COMMON_BUTTONS.BUTTON_INACTIVATE', `COMMON_BUTTONS.BUTTON_INACTIVATE ${RECORD}`],
  ]);
  // The catalogue entry has the label alone as its tooltip. The record part expected here is
  // supplied by the rule.
  expect(entriesOf({ status: lookup('INACTIVE') }, 'INACTIVATE')).toEqual([
    ['INACTIVATE', 'COMMON_BUTTONS.BUTTON_ACTIVATE', `COMMON_BUTTONS.BUTTON_ACTIVATE ${RECORD}`],
  ]);
  // The rule's title replaces the tooltip but leaves the label, so the two differ for a
  // deactivated record.
  expect(entriesOf({ status: lookup('DEACTIVATE') }, 'INACTIVATE')).toEqual([
    ['INACTIVATE', 'COMMON_BUTTONS.BUTTON_ACTIVATE', 'Deactivated Record'],
  ]);
  // The catalogue calls this entry a copy. For reports both the label and the tooltip are
  // replaced.
  expect(entriesOf({ page_name: 'Report_submissions' }, 'REBOOK')).toEqual([
    ['REBOOK', 'COMMON_BUTTONS.RERUN', 'REPORTS.RERUN'],
  ]);
  // Asking to join an event reads as registering, in the label and the tooltip alike.
  expect(entriesOf(event, 'REQUEST')).toEqual([
    ['REQUEST', 'COMMON_BUTTONS.BUTTON_REGISTER', 'COMMON_BUTTONS.BUTTON_REGISTER'],
  ]);
  // A group keeps the catalogue's request text. LOCATE has two entries with opposite conditions,
  // and the group gets the one with the group's own label.
  expect(entriesOf(group, 'REQUEST', 'LOCATE')).toEqual([
    ['REQUEST', 'COMMON_BUTTONS.BUTTON_SEND_REQUEST', 'COMMON_BUTTONS.BUTTON_SEND_REQUEST'],
    ['LOCATE', 'GROUPS.GROUP_LOCATE', 'GROUPS.GROUP_LOCATE'],
  ]);
  // Two entries share the key SUBSCRIBE. Index 0 takes the single entry that survives and index 1
  // its label.
  expect(entriesOf({ isSubscribed: true, userProfileStatus: lookup('ACTIVE') }, 'SUBSCRIBE')[0]![1]).toBe(
    'COMMON_BUTTONS.BUTTON_UNSUBSCRIBE',
  );
  // The slice leaves the tooltip out of the comparison. The action name is the same for publishing
  // and withdrawing, so the label is what shows which of the two entries was chosen.
  expect(entriesOf({ ...media, is_published: true }, 'DIGITAL_ASSETS_PUBLISH')[0]!.slice(0, 2)).toEqual([
    'DIGITAL_ASSETS_PUBLISH',
    'DIGITAL_ASSETS.UN_PUBLISH',
  ]);
  // Without the published flag the other entry of the pair applies.
  expect(entriesOf(media, 'DIGITAL_ASSETS_PUBLISH')[0]!.slice(0, 2)).toEqual([
    'DIGITAL_ASSETS_PUBLISH',
    'COMMON_BUTTONS.BUTTON_PUBLISH',
  ]);
});

// Covers the entries that the tables above filter out.
test('a refused action whose state matters stays visible, without effect', () => {
  // For a group of 8 the rules refuse EDIT and DELETE, which have a disabled form. INVITE is
  // allowed by the server's flag and stays active, its fourth element being undefined. The result
  // is in menu order, with DELETE last although it was asked for second.
  expect(
    entriesOf({ ...group, ...theirs }, 'EDIT', 'DELETE', 'INVITE').map(([action, , , inert]) => [action, inert]),
  ).toEqual([
    ['EDIT', 'inert'],
    ['INVITE', undefined],
    ['DELETE', 'inert'],
  ]);
  // A disabled record affects entries that have a disabled form even when they carry no rule, as
  // VIEW shows. PLAY has no such form and remains usable.
  expect(entriesOf({ is_recordDisable: true }, 'VIEW', 'PLAY').map(([action, , , inert]) => [action, inert])).toEqual([
    ['VIEW', 'inert'],
    ['PLAY', undefined],
  ]);
  // Having a disabled form does not guarantee a place in the menu: PUBLISH has one, yet an empty
  // row gets no entry at all.
  expect(entriesOf({}, 'PUBLISH')).toEqual([]);
});

// Several keys belong to more than one entry, such as DOWNLOAD, LOCATE and SUBSCRIBE. Their
// conditions have to exclude each other for any one row.
test('no row offers the same action twice', () => {
  // Repeated keys collapse into one property, so each key is switched on once and all entries
  // behind it compete.
  const all = Object.fromEntries(rowActions.map(({ key }) => [key, true]));
  // The donations row matters for DOWNLOAD, which stands for both a file and a receipt. The empty
  // row tests entries whose rules find nothing to go by.
  for (const row of [group, event, live, poll, survey, media, reservation, { page_name: 'donations' }, {}]) {
    // Compares keys, since one action name may rightly appear under two keys, as CHECKBOX does.
    // Disabled entries are left out.
    const keys = actionsFor(all)(row, admin)
      .filter(({ isInert }) => !isInert)
      .map(({ entry }) => entry.key);
    // A set keeps the first of each key in order, so the lists are equal exactly when no key
    // repeats, and a failure shows the repeated one.
    expect(keys).toEqual([...new Set(keys)]);
  }
});
