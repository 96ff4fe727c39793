import { lookups, ON_OR_OFF } from '../../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

/**
 * Enterprises and what they agree with the platform. The sub-types of an enterprise type are the codes of the lookup
 * type that is called like it; those of COUNTRIES are the countries themselves.
 */
export default lookups('CORE_FEATURES_MANAGER', words, {
  APK_TYPES: ['Enterprise specific', 'Shared', 'Kiosk'],
  BILLING_CYCLES: ['Monthly', 'Quarterly', 'Half-yearly', 'Yearly', 'One time'],
  BUSINESS_ENTITY_NAMES: ['Head office', 'Operations', 'Sales and marketing', 'Services'],
  CONTRACT_TYPES: ['Subscription', 'Fixed price', 'Time and materials', 'Retainer', 'Trial'],
  ENTERPRISE_CATEGORIES: ['Enterprise', 'Department', 'Branch', 'Community'],
  ENTERPRISE_STATUSES: ON_OR_OFF,
  ENTERPRISE_TYPES: ['Schools', 'Businesses', 'Clubs', 'Non-profits', 'Countries'],
  SCHOOLS: ['Primary school', 'Middle school', 'High school', 'College', 'University', 'Academy'],
  BUSINESSES: ['Manufacturing', 'Retail', 'Technology', 'Consulting', 'Hospitality', 'Health care', 'Other'],
  CLUBS: ['Sports club', 'Alumni club', 'Social club', 'Hobby club'],
  NON_PROFITS: ['Foundation', 'Charity', 'Association', 'Community group'],
  INVOICE_PAYMENT_STATUSES: ['Due', 'Paid', 'Partly paid', 'Overdue', 'Cancelled', 'Refunded'],
  LICENSING_MODES: ['Per user', 'Per enterprise', 'Per device', 'Unlimited'],
  PAYMENT_MODES: ['Bank transfer', 'Card', 'Cash', { key: 'CHECK', text: 'Cheque' }, 'Online payment'],
  REASONS_ENTERPRISE_ACTIVATE: [
    'Contract signed',
    'Contract renewed',
    'Payment received',
    'Inactivated by mistake',
    'Other',
  ],
  REASONS_ENTERPRISE_INACTIVATE: ['Contract ended', 'Payment overdue', 'Own request', 'Breach of the rules', 'Other'],
});
