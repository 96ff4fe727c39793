import { notification } from '../../../domain/notifications/notification.ts';
import { authorIdOf, groupIdOf, isLive, nameOfPost, post, type Post } from '../../../domain/social/posts/post.ts';
import type { Work } from '../../engine/work.ts';
import { isSame } from '../../engine/records/is-same.ts';
import { followAccess, notify, quoteAnew, withdraw } from '../../notifications/index.ts';
import { activeMemberIds } from '../groups/memberships.ts';

const about = (one: Post) => ({ page: 'POST', id: one._id, name: nameOfPost(one) }) as const;
const tagIdsOf = (one: Post) => one.tagged_users.map((tag) => tag.user_profile_id);

const shareKey = (shareId: number) => `share:${shareId}`;

/** Takes back what was told of a deleted post, also to the author of the one that it shared. */
export async function withdrawPost(work: Work, { _id: id, parent_post_id: sharedId }: Post): Promise<void> {
  await withdraw(work, { page: 'POST', id });
  if (sharedId) await withdraw(work, { page: 'POST', id: sharedId, once: shareKey(id) });
}

const tagKey = (id: number) => `tag:${id}`;

async function tellTagged(work: Work, stored: Post, tagged: readonly number[]): Promise<void> {
  if (!tagged.length) return;
  // Somebody may have left the audience since they were tagged.
  const audience = await activeMemberIds(work, stored.groups.map(groupIdOf));
  const to = tagged.filter((id) => audience.includes(id));
  await notify(work, {
    to,
    enterprise: stored.enterprise,
    about: about(stored),
    type: 'MENTION',
    once: tagKey(stored._id),
    // An administrator may have brought the post back.
    actor: stored.created_by,
    text: {
      en: '{actor} tagged you in a post',
      hd: '{actor} ने आपको एक पोस्ट में टैग किया',
      sp: '{actor} te etiquetó en una publicación',
      te: '{actor} మిమ్మల్ని ఒక పోస్ట్‌లో ట్యాగ్ చేశారు',
    },
  });
}

/** What people were told of a post before it was blocked says what has become of it meanwhile. */
export async function catchUp(work: Work, stored: Post): Promise<void> {
  if (!isLive(stored)) return;
  const [id, tagged, once] = [stored._id, tagIdsOf(stored), tagKey(stored._id)];
  await quoteAnew(work, about(stored));
  const told = (await work.records.find(notification, { path: 'once', is: once })).map((one) => one.user_profile_id);
  const untagged = told.filter((one) => !tagged.includes(one));
  if (untagged.length) await withdraw(work, { page: 'POST', id, once, to: untagged });
  await tellTagged(
    work,
    stored,
    tagged.filter((one) => !told.includes(one)),
  );
}

/** Tells the people who are newly tagged in a published post, and the author of the post that it shares. */
export async function notifyOfPost(work: Work, stored: Post, before?: Post): Promise<void> {
  if (!isLive(stored)) return;
  const { enterprise, _id: id } = stored;
  const told = before?.is_published ? tagIdsOf(before) : [];
  const tagged = tagIdsOf(stored).filter((one) => !told.includes(one));
  const untagged = told.filter((one) => !tagIdsOf(stored).includes(one));
  if (untagged.length) await withdraw(work, { page: 'POST', id, once: tagKey(id), to: untagged });
  if (before && before.post_text !== stored.post_text) await quoteAnew(work, about(stored));
  if (before && !isSame(before.groups.map(groupIdOf), stored.groups.map(groupIdOf)))
    await followAccess(work, { page: 'POST', id });
  await tellTagged(work, stored, tagged);
  const shared =
    stored.parent_post_id && !before?.is_published && (await work.records.get(post, stored.parent_post_id));
  // It leads to the author's own post: the share may be for other groups.
  if (shared)
    await notify(work, {
      to: [authorIdOf(shared)!],
      enterprise,
      about: about(shared),
      type: 'INFORMATION',
      once: shareKey(id),
      text: {
        en: '{actor} shared your post',
        hd: '{actor} ने आपकी पोस्ट साझा की',
        sp: '{actor} compartió tu publicación',
        te: '{actor} మీ పోస్ట్‌ను షేర్ చేశారు',
      },
    });
}
