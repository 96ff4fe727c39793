import { sponsorCampaignConfiguration } from '../../domain/commerce/sponsor-campaign-configuration.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(sponsorCampaignConfiguration, { access: { read: 'guests' } });
