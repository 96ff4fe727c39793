import { lookups } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

export default lookups('EVENTS', words, {
  EVENT_LOCATIONS: ['Internal', 'Online', { key: 'EXTERNAL', text: 'Other address' }],
  EVENT_PERIOD: ['Once', 'Daily', 'Weekly', 'Monthly', 'Yearly'],
  EVENT_STATUSES: ['Active', 'Inactive', 'Cancelled', 'Closed'],
  EVENT_TYPES: ['Public', 'Private'],
  REASONS_EVENT_CANCEL: [
    'Bad weather',
    'Too few participants',
    'Place not available',
    'Organizer not available',
    'Postponed',
    'Other',
  ],
  REGISTRATION_STATUSES: ['Invited', 'Requested', 'Active', 'Rejected', 'Self rejected', 'Cancelled', 'Blocked'],
});
