import { starProfile, type StarProfile } from '../../../domain/social/profiles/star-profile.ts';
import { star, type StarWithProfile } from '../../../domain/social/profiles/star.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { mergeAttributes } from '../../engine/records/attribute-merge.ts';
import { collection } from '../../engine/records/collection.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import { supplement } from '../../engine/records/supplement.ts';
import type { Work } from '../../engine/work.ts';
import { checkStatusChange, statusOf } from './star-status.ts';

const PERSON = ['f_name', 'l_name', 'popular_name', 'date_of_birth', 'gender'] as const;
const CONTACT = ['mobile_country_code', 'mobile_number', 'email', 'preferences', 'starAttributes'] as const;
const ATTRIBUTES = [{ field: 'starAttributes', changed: 'editedStarAttributes', added: 'newStarAttributes' }];

const only = <T extends object, Name extends keyof T>(from: T, names: readonly Name[]) =>
  Object.fromEntries(names.filter((name) => name in from).map((name) => [name, from[name]])) as Pick<T, Name>;

const profilesOf = (starId: number, work: Work) => work.records.find(starProfile, { path: 'star_id', is: starId });
const firstOf = async (starId: number, work: Work) => (await profilesOf(starId, work)).find((one) => one.is_first)!;

/** Takes the two halves out of the body: the person's fields become the star's own, the others its first profile's. */
async function writeWithProfile({ draft, work, before }: BeforeWrite<StarWithProfile>): Promise<void> {
  const [person, sent] = [{ ...draft.star }, { ...draft.starProfile }];
  delete draft.star;
  delete draft.starProfile;
  Object.assign(draft, only(person, PERSON));
  const { f_name, l_name } = { ...before, ...draft };
  draft.full_name = `${f_name} ${l_name}`;

  const first = before && (await firstOf(before._id, work));
  mergeAttributes(ATTRIBUTES, sent, first);
  const contact: Partial<StarProfile> = only(sent, CONTACT);
  if (first) {
    checkStatusChange(draft);
    const display_name = first.display_name === before.full_name ? draft.full_name : first.display_name;
    await work.records.update(starProfile, first._id, {
      ...contact,
      display_name,
      ...statusOf({ ...before, ...draft }),
    });
    return;
  }
  draft._id = await work.records.nextId();
  draft.status = sent.status || (await lookupRef(work, 'STAR_PROFILE_STATUSES', 'ACTIVE'));
  await work.records.insert(starProfile, {
    ...contact,
    ...only(draft, ['enterprise', 'full_name', 'status', 'star_image_path', 'star_image_name']),
    star_id: draft._id,
    display_name: draft.full_name,
    is_first: true,
  });
}

export default [
  collection(star, {
    access: { remove: 'nobody' },
    sort: 'full_name$1',
    pick: { fields: ['f_name', 'l_name'] },
    follows: [starProfile],
    beforeWrite: writeWithProfile,
    // Profiles without a picture of their own show the star's file, which goes when it is replaced.
    async afterWrite({ record: { _id, star_image_path, star_image_name = '' }, work, before }) {
      const old = before?.star_image_name ?? '';
      if (!before || old === star_image_name) return;
      for (const profile of await profilesOf(_id, work))
        if ((profile.star_image_name ?? '') === old)
          await work.records.update(starProfile, profile._id, { star_image_path, star_image_name });
    },
  }),
  supplement(star, async (one, work) => {
    const contact = { ...only(await firstOf(one._id, work), CONTACT), status: one.status };
    const person = {
      ...only(one, ['_id', ...PERSON, 'full_name', 'star_image_path', 'star_image_name']),
      StarAttributes: contact.starAttributes ?? [],
    };
    return { ...contact, star: person, star_id: person, starProfile: contact };
  }),
];
