import { translationsOf } from '../../domain/admin/config/languages.ts';
import { userProfile } from '../../domain/admin/users/user-profile.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { eventRegistration } from '../../domain/events/event-registration.ts';
import { profileIdOf } from '../../domain/events/event-rules.ts';
import { event } from '../../domain/events/event.ts';
import { MEMBER_KEY, memberNames, notification, type Notification } from '../../domain/notifications/notification.ts';
import { commentKinds } from '../../domain/social/posts/comments/comment.ts';
import { nameOfPost, post } from '../../domain/social/posts/post.ts';
import { groupMember } from '../../domain/social/groups/group-member.ts';
import { group } from '../../domain/social/groups/group.ts';
import { seed } from '../engine/seeds/seed.ts';
import { GUEST_ROLE } from '../engine/session/caller.ts';
import { personOf } from '../engine/session/sessions.ts';
import type { Notice } from './notify.ts';
import { objectTypeOf } from './object-references.ts';

const HOUR = 3_600_000;

const TEXTS = {
  INVITATION: (actor: string, name: string) => ({
    en: `${actor} invited you to ${name}`,
    hd: `${actor} ने आपको ${name} में आमंत्रित किया`,
    sp: `${actor} te invitó a ${name}`,
    te: `${actor} మిమ్మల్ని ${name}కు ఆహ్వానించారు`,
  }),
  REQUEST: (actor: string, name: string) => ({
    en: `${actor} asked to join ${name}`,
    hd: `${actor} ने ${name} में शामिल होने का अनुरोध किया`,
    sp: `${actor} pidió unirse a ${name}`,
    te: `${actor} ${name}లో చేరడానికి అభ్యర్థించారు`,
  }),
  COMMENT: (actor: string) => ({
    en: `${actor} commented on your post`,
    hd: `${actor} ने आपकी पोस्ट पर टिप्पणी की`,
    sp: `${actor} comentó tu publicación`,
    te: `${actor} మీ పోస్ట్‌పై కామెంట్ చేశారు`,
  }),
};

/** By the administrator who wrote them; the second one is still a draft. */
const ANNOUNCEMENTS: Readonly<Record<string, readonly [string, string]>> = {
  'ridge.admin': [
    'The office closes at noon on Friday for staff training.',
    'Lost property will be cleared at the end of term.',
  ],
  'harbour.admin': [
    'The fire alarm is tested on Thursday at 10:00. There is no need to leave.',
    'The car park by Hall 3 will be resurfaced next month.',
  ],
};

/** The inboxes that the demo's open invitations, requests and comments would have left. */
export default seed('notifications', 35, async ({ work, add, lookup }) => {
  const { records, now } = work;
  const waiting = ['is_invited', 'is_requested'];
  const people = new Map((await records.find(userProfile)).map((one) => [one._id, one]));
  const groups = await records.find(group);
  const memberships = await records.find(groupMember, { path: 'membership_status', is: waiting });
  const registrations = await records.find(eventRegistration, { path: 'registration_status_field', is: waiting });
  const events = await records.find(event);
  const posts = await records.find(post);
  const comments = await records.find(commentKinds.POST.core);

  const hoursAgo = (hours: number) => new Date(now.getTime() - hours * HOUR).toISOString();
  const put = (to: number, from: number, content: Partial<Notification> & { createdAt: string }) =>
    add(notification, {
      enterprise: people.get(to)!.enterprise,
      user_profile_id: to,
      notification_members: [{ [MEMBER_KEY]: to }],
      is_published: true,
      read_status: lookup('NOTIFICATION_READ_STATUSES', content.createdAt < hoursAgo(48) ? 'READ' : 'UNREAD'),
      created_by: personOf(people.get(from)!, undefined),
      updatedAt: content.createdAt,
      ...content,
    });
  const objectOf = (page: PageKind, object_id: number, object_name: string) => ({
    object_type: objectTypeOf(work, page),
    object_id,
    object_name,
  });

  let told = 0;
  const tell = (
    type: keyof typeof TEXTS,
    to: number,
    from: number,
    { page, id, name }: Notice['about'],
    at?: string,
  ) => {
    const { f_name, l_name } = people.get(from)!;
    const { en, ...others } = TEXTS[type](`${f_name} ${l_name}`, name);
    return put(to, from, {
      object: objectOf(page, id, name),
      notification_type: lookup('NOTIFICATION_TYPES', type),
      notification_message: en,
      language_translations: translationsOf(others, 'notification_message'),
      createdAt: at ?? hoursAgo(1 + ((told++ * 7.3) % 60)),
    });
  };
  const tellOf = (status: string, member: number, organizer: number, about: Notice['about']) =>
    status === 'is_invited' ? tell('INVITATION', member, organizer, about) : tell('REQUEST', organizer, member, about);

  for (const {
    group: { group_id: id, group_name: name },
    user_profile,
    membership_status,
  } of memberships) {
    const { organizer } = groups.find(({ _id }) => _id === id)!;
    await tellOf(membership_status, user_profile.user_profile_id, organizer.user_profile_id, {
      page: 'GROUP',
      id,
      name,
    });
  }
  for (const {
    event: { event_id: id, event_name: name },
    user_profile,
    registration_status_field,
  } of registrations) {
    const { organizer } = events.find(({ _id }) => _id === id)!;
    await tellOf(registration_status_field, profileIdOf(user_profile)!, profileIdOf(organizer)!, {
      page: 'EVENTS',
      id,
      name,
    });
  }
  for (const commented of posts) {
    const { _id: id, created_by: author } = commented;
    const last = comments.findLast((one) => one.post_id === id && one.created_by?._id !== author?._id);
    if (author && last?.created_by)
      await tell(
        'COMMENT',
        author._id,
        last.created_by._id,
        { page: 'POST', id, name: nameOfPost(commented) },
        last.createdAt,
      );
  }

  for (const author of people.values()) {
    const [published, draft] = ANNOUNCEMENTS[author.user_account] ?? [];
    const isThere = ({ enterprise }: Pick<Notification, 'enterprise'>) =>
      enterprise.enterprise_id === author.enterprise.enterprise_id;
    const all = groups.find((one) => isThere(one) && one.is_mandatory);
    if (!published || !all) continue;
    const members = [...people.values()].filter((one) => isThere(one) && one.user_role.lookup_name !== GUEST_ROLE);
    const common = {
      object: objectOf('GROUP', all._id, all.group_name),
      notification_type: lookup('NOTIFICATION_TYPES', 'ANNOUNCEMENT'),
    };
    const own = {
      ...common,
      is_authored: true,
      member_names: memberNames(members.filter((one) => one !== author)),
      notification_members: members.map(({ _id }) => ({ [MEMBER_KEY]: _id })),
    };
    const sent = { notification_message: published, createdAt: hoursAgo(70) };
    const { _id: copy_of } = await put(author._id, author._id, { ...own, ...sent });
    for (const { _id } of members) if (_id !== author._id) await put(_id, author._id, { ...common, ...sent, copy_of });
    await put(author._id, author._id, {
      ...own,
      notification_message: draft,
      is_published: false,
      createdAt: hoursAgo(50),
    });
  }
});
