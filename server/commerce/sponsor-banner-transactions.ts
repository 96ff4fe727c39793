import { sponsorBannerTransaction } from '../../domain/commerce/sponsor-banner-transaction.ts';
import { collection } from '../engine/records/collection.ts';

/** The log of banners seen and tapped. Whoever sees one adds to it; only those who look after banners read it. */
export default collection(sponsorBannerTransaction, {
  access: { create: 'guests', write: 'nobody', fields: ['campaign', 'banner', 'page', 'action'] },
  beforeWrite(draft, { caller }) {
    const { user_profile_id, f_name, l_name } = caller.person;
    draft.user_profile = { user_profile_id, f_name, l_name };
  },
});
