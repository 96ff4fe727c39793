import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

const CLOSURE = ['This month', 'Next month', 'This quarter', 'Next quarter', 'This year', 'Later'];
const PROBABILITY = ['10', '25', '50', '75', '90'].map((percent) => ({
  key: `${percent}_PERCENT`,
  text: `${percent} %`,
}));
const FOCUS = ['New customer', 'Existing customer', 'Renewal', 'Partner'];

/** Accounts, clients, opportunities, quotes and calls. New opportunities and calls start on the fourth status. */
export default lookups('CRM', words, {
  ACTIVITY_ACTIONS: ['Call back', 'Send information', 'Send quote', 'Arrange meeting', 'None'],
  ACTIVITY_CALL_TYPES: ['Incoming', 'Outgoing', 'Missed'],
  ACTIVITY_SCRIPT_TYPES: ['Introduction', 'Product presentation', 'Follow-up', 'Closing'],
  ACTIVITY_STATUSES: ['Cancelled', 'Completed', 'Deferred', 'Open'],
  ACTIVITY_TYPES: ['Call', 'Meeting', 'Email', 'Visit', 'Note'],
  CRM_ACCOUNT_ANNUAL_REVENUE: [
    'Below 1 million',
    '1 to 10 million',
    '10 to 50 million',
    '50 to 250 million',
    'Above 250 million',
  ],
  CRM_ACCOUNT_EMPLOYEE_COUNT: ['1 to 10', '11 to 50', '51 to 250', '251 to 1000', 'More than 1000'],
  CRM_ACCOUNT_INDUSTRY_SUBTYPES: ['Products', 'Services', 'Wholesale', 'Public sector', 'Other'],
  CRM_ACCOUNT_INDUSTRY_TYPES: [
    'Education',
    'Finance',
    'Health care',
    'Hospitality',
    'Manufacturing',
    'Retail',
    'Sports',
    'Technology',
    'Transport',
    'Other',
  ],
  CRM_ACCOUNT_RELATION_TYPES: ['Parent company', 'Subsidiary', 'Partner', 'Supplier', 'Competitor'],
  CRM_ACCOUNT_STATUSES: ON_OR_OFF,
  CRM_ACCOUNT_SUBTYPES: ['Key account', 'Standard', 'Small business'],
  CRM_ACCOUNT_TYPES: ['Prospect', 'Customer', 'Partner', 'Supplier'],
  OPPORTUNITY_ESTIMATED_CLOSURE: CLOSURE,
  OPPORTUNITY_FOCUS: FOCUS,
  OPPORTUNITY_PROBABILITY_CLOSURE: PROBABILITY,
  OPPORTUNITY_SALES_STAGES: ['Qualification', 'Needs analysis', 'Proposal', 'Negotiation', 'Closing'],
  OPPORTUNITY_STATUSES: ['Cancelled', 'Lost', 'On hold', 'Open', 'Won'],
  OPPORTUNITY_TYPES: ['Products', 'Services', 'Project', 'Maintenance'],
  QUOTE_ESTIMATED_CLOSURE: CLOSURE,
  QUOTE_FOCUS: FOCUS,
  QUOTE_PROBABILITY_CLOSURE: PROBABILITY,
  QUOTE_STATUSES: ['Draft', 'Sent', 'Accepted', 'Rejected', 'Expired'],
  QUOTE_TYPES: ['Products', 'Services', 'Project', 'Maintenance'],
  REASONS_CRM_ACCOUNT_ACTIVATE: ['New business', 'Contract renewed', 'Inactivated by mistake', 'Other'],
  REASONS_CRM_ACCOUNT_INACTIVATE: [
    'No more business',
    'Moved to a competitor',
    'Company closed',
    'Duplicate account',
    'Other',
  ],
  WORK_CLIENT_STATUSES: ON_OR_OFF,
  WORK_CLIENT_SUBTYPES: ['Key account', 'Standard', 'Small business'],
  WORK_CLIENT_TYPES: ['External', 'Internal', 'Partner'],
});
