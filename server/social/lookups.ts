import { lookups, ON_OR_OFF } from '../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

const why = (text: string, about: string) => ({ text, about });

/** Posts, groups, media and messages. */
export default lookups('SOCIAL', words, {
  CALL_PARTICIPANT_STATUSES: ['Added', 'Joined', { key: 'LEFT', text: 'Left the call' }, 'Rejected', 'Not available'],
  DIGITAL_ASSET_TYPES: ['Video', 'Audio', 'Image'],
  DOCUMENT_TYPES: ['Text', 'Image', 'Video', 'Audio', 'Other'],
  EMAIL_STATUSES: ['Draft', 'Sent', 'Failed', 'Sending'],
  FEEDBACK_STATUSES: ['Open', 'In progress', 'Resolved', 'Closed'],
  FEEDBACK_TYPES: ['Suggestion', 'Question', 'Problem', 'Complaint', 'Praise'],
  FLAG_STATUSES: ['Reported', 'In review', 'Blocked', 'Dismissed'],
  GROUP_STATUSES: ON_OR_OFF,
  GROUP_TYPES: ['Public', 'Private'],
  MESSAGE_TYPES: ['Text', 'Image', 'Video', 'Audio'],
  POLL_STATUSES: ON_OR_OFF,
  REASONS_REPORT_POST: [
    why('Spam', 'Advertising, or the same post again and again'),
    why('Offensive language', 'Insults, swearing or threats'),
    why('Harassment', 'Somebody is bullied or shamed'),
    why('False information', 'Claims that are not true'),
    why('Violence', 'Shows violence or calls for it'),
    why('Copyright', 'Somebody else owns this'),
    why('Other', 'Another reason'),
  ],
  REASONS_REPORT_USER: [
    why('Spam', 'Sends advertising or the same message again and again'),
    why('Harassment', 'Bullies or threatens people'),
    why('Fake account', 'Pretends to be somebody else'),
    why('Inappropriate content', 'Shares what does not belong here'),
    why('Other', 'Another reason'),
  ],
});
