import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

/** Sponsors, donations, coupons and payments. */
export default lookups('COMMERCE', words, {
  BANNER_DEVICE_TYPES: [
    { key: 'MOBILE', text: 'Phone' },
    { key: 'TAB', text: 'Tablet' },
    { key: 'WEB', text: 'Desktop' },
  ],
  BANNER_PRIORITY_LEVELS: ['Low', 'Medium', 'High', 'Exclusive'],
  BANNER_RULE_VARIABLES: [
    { key: 'CLIENT_IP_ADDRESS', text: 'IP address' },
    { key: 'CLIENT_LANGUAGE', text: 'Language' },
    { key: 'VISITOR_LIMITS', text: 'Views per visitor' },
  ],
  CAMPAIGN_TYPES: ['Contract', 'Remnant', 'Override', 'House campaign'],
  COUPON_TYPE: ['Product', 'Service', 'Event', 'Membership'],
  DISCOUNT_TYPE: ['Percentage', 'Fixed amount', 'Free item'],
  DONATE_PROJECT_STATUSES: ON_OR_OFF,
  DONATE_PROJECT_TYPES: ['Education', 'Health', 'Sports', 'Infrastructure', 'Environment', 'Emergency relief', 'Other'],
  IP_ADDRESS_OPTIONS: ['Is equal to', 'Is not equal to', 'Starts with'],
  LANGUAGE_OPTIONS: ['Is any of', 'Is not any of'],
  PAYGATE_LOG_STATUSES: ['On', 'Off', 'Errors only'],
  PAYGATE_SETTINGS: ['Paytm', 'PayPal', 'Wire transfer'],
  PAYMENT_ACTIONS: ['Sale', 'Authorization', 'Order'],
  REASONS_DONATE_PROJECT_ACTIVATE: ['Approved', 'New funding period', 'Inactivated by mistake', 'Other'],
  REASONS_DONATE_PROJECT_INACTIVATE: ['Target reached', 'Project completed', 'Project stopped', 'Other'],
  SPONSOR_BANNER_TYPES: [
    'Image banner',
    'Link an external banner',
    { key: 'GENERIC_HTML_BANNER', text: 'Generic HTML banner' },
  ],
  SPONSOR_PRICING_MODELS: [
    { key: 'CPM', text: 'Per thousand views' },
    { key: 'CPC', text: 'Per click' },
    { key: 'CPA', text: 'Per conversion' },
    'Fixed price',
  ],
  SPONSOR_PRIORITY_LIMITS: [
    { key: 'Impressions', text: 'Impressions' },
    { key: 'Clicks', text: 'Clicks' },
    { key: 'conversion', text: 'Conversions' },
  ],
  SPONSOR_STATUSES: ON_OR_OFF,
  SPONSOR_SUBTYPES: ['Gold', 'Silver', 'Bronze', 'Partner'],
  SPONSOR_TYPES: ['Main sponsor', 'Co-sponsor', 'Media partner', 'Supplier'],
  TRANSACTION_TYPES: [{ key: 'CHECK', text: 'Cheque' }, 'Cash', { key: 'PAYMENT', text: 'Online payment' }],
});
