import { STORE_OPTION, storeCore } from '../../../domain/commerce/store/store-settings.ts';
import { option } from '../../engine/options/option.ts';

export default option(STORE_OPTION, { page: 'ESTORE_SETTINGS', read: 'guests', core: storeCore });
