import { starProfile } from '../../../domain/social/profiles/star-profile.ts';
import { star } from '../../../domain/social/profiles/star.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { collection } from '../../engine/records/collection.ts';
import { checkStatusChange, statusOf } from './star-status.ts';

export default collection(starProfile, {
  access: { remove: 'nobody' },
  attributes: [{ field: 'starAttributes', changed: 'starAttributes', added: 'newStarAttributes' }],
  sort: '_id$1',
  sortAs: { star_id: 'full_name' },
  follows: [star],
  async beforeWrite({ draft, work, before }) {
    const { without_image } = draft;
    if (before) return checkStatusChange(draft);
    draft.status ||= await lookupRef(work, 'STAR_PROFILE_STATUSES', 'ACTIVE');
    if (draft.star_image_name || without_image) return;
    const { star_image_path = '', star_image_name = '' } = (await work.records.get(star, draft.star_id!))!;
    Object.assign(draft, { star_image_path, star_image_name });
  },
  async afterWrite({ record: profile, work, before }) {
    if (profile.is_first && profile.status.lookup_name !== before?.status.lookup_name)
      await work.records.update(star, profile.star_id, statusOf(profile));
  },
});
