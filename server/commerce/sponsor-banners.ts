import { sponsorBanner } from '../../domain/commerce/sponsor-banner.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(sponsorBanner, { access: { read: 'guests' } });
