/*
 * Connects the shared billing code to the contracts that enterprises have with the platform, and
 * adds a page for the contracts and one for the bills. The platform may change both, while admins
 * can read them.
 */
import { enterpriseBill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { enterpriseContract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { page } from '../../../engine/pages/page.ts';
import { BILL_RIGHTS, billing, CONTRACT_RIGHTS } from './collections.ts';

/** The platform keeps them; an enterprise's administrators read their own. */
const READS = ['VIEW', 'STATS', 'FILTERS'] as const;

/**
 * `whileInactive` applies to the two collections; `raiseBills` still makes no bill for an inactive
 * enterprise. No `party` is given, because each bill takes its enterprise from the contract.
 */
export default [
  ...billing({ contracts: enterpriseContract, bills: enterpriseBill, whileInactive: true }),
  page('CONTRACTS', {
    names: { en: 'Contracts', hd: 'अनुबंध', sp: 'Contratos', te: 'ఒప్పందాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/:id/contracts',
    tables: [enterpriseContract.path],
    access: { platform: CONTRACT_RIGHTS, admin: READS },
    places: [{ menu: 'ADMIN', icon: 'file-signature', order: 311, below: 'ENTERPRISES' }],
  }),
  page('BILLS_AND_PAYMENTS', {
    names: { en: 'Bills and payments', hd: 'बिल और भुगतान', sp: 'Facturas y pagos', te: 'బిల్లులు, చెల్లింపులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/billsandpayments/:id',
    tables: [enterpriseBill.path],
    access: { platform: BILL_RIGHTS, admin: READS },
    places: [{ menu: 'ADMIN', icon: 'file-invoice-dollar', order: 312, below: 'ENTERPRISES' }],
  }),
];
