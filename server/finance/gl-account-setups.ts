import { glAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { collection } from '../engine/records/collection.ts';

export default collection(glAccountSetup);
