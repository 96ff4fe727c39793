import { lookups } from '../../engine/lookups/lookups.ts';
import { words } from './lookup-words.ts';

const ON_TRACK = ['On track', 'At risk', 'Off track'];
const PRIORITIES = ['Low', 'Medium', 'High', 'Critical'];
const SEVERITIES = ['Minor', 'Moderate', 'Major', 'Critical'];

/**
 * Projects, tasks, tickets and the devices that people work with. Where an order looks odd, new records start on a later
 * code than the first: projects on the second type, the fourth category and priority; all of them on the seventh status.
 */
export default lookups('WORK', words, {
  WORK_EFFORT_LOG_STATUSES: ['Created', 'Submitted', 'Rejected', 'Approved', 'Cancelled'],
  WORK_INFRA_ELEMENT_BUILD_1: ['Aluminium', 'Steel', 'Plastic', 'Carbon fibre'],
  WORK_INFRA_ELEMENT_BUILD_2: ['Standard', 'Rugged', 'Compact', 'Rack-mounted'],
  WORK_INFRA_ELEMENT_DEVICE_TYPES: [
    'Laptop',
    'Desktop',
    'Server',
    'Monitor',
    'Phone',
    'Tablet',
    'Printer',
    'Network device',
    'Other',
  ],
  WORK_INFRA_ELEMENT_LOCATIONS: ['Head office', 'Branch office', 'Data center', 'Store room', 'Home office'],
  WORK_INFRA_ELEMENT_MAKES: ['Acer', 'Apple', 'Asus', 'Cisco', 'Dell', 'HP', 'Lenovo', 'Samsung', 'Other'],
  WORK_INFRA_ELEMENT_STATUSES: ['In stock', 'In use', 'In repair', 'Lost', 'Retired'],
  WORK_PROJECT_CATEGORIES: ['Consulting', 'Development', 'Infrastructure', 'Internal', 'Maintenance', 'Research'],
  WORK_PROJECT_ONTRACK_STATUSES: ON_TRACK,
  WORK_PROJECT_PRIORITIES: ['Critical', 'Urgent', 'High', 'Medium', 'Low'],
  WORK_PROJECT_SEVERITIES: SEVERITIES,
  WORK_PROJECT_STATUSES: ['Approved', 'Cancelled', 'Closed', 'Completed', 'In progress', 'In review', 'New', 'On hold'],
  WORK_PROJECT_TYPES: ['Fixed price', 'Time and materials', 'Retainer', 'Not billable'],
  WORK_TASK_CATEGORIES: ['Development', 'Design', 'Testing', 'Documentation', 'Meeting', 'Support'],
  WORK_TASK_ONTRACK_STATUSES: ON_TRACK,
  WORK_TASK_PRIORITIES: PRIORITIES,
  WORK_TASK_ROLES: ['Owner', 'Contributor', 'Reviewer', 'Tester', 'Observer'],
  WORK_TASK_SEVERITIES: SEVERITIES,
  WORK_TASK_STATUSES: ['Assigned', 'Cancelled', 'Closed', 'Completed', 'In progress', 'In review', 'New', 'On hold'],
  WORK_TASK_TYPES: ['Improvement', 'Task', 'Defect', 'Research'],
  WORK_TICKET_CATEGORIES: ['Hardware', 'Software', 'Network', 'Access', 'Facilities', 'Other'],
  WORK_TICKET_ONTRACK_STATUSES: ON_TRACK,
  WORK_TICKET_PRIORITIES: PRIORITIES,
  WORK_TICKET_ROLES: ['Assignee', 'Contributor', 'Approver', 'Observer'],
  WORK_TICKET_SEVERITIES: SEVERITIES,
  WORK_TICKET_STATUSES: [
    'Assigned',
    'Cancelled',
    'Closed',
    'Escalated',
    'In progress',
    'In review',
    'New',
    'On hold',
    'Reopened',
    'Resolved',
  ],
  WORK_TICKET_TYPES: ['Incident', 'Service request', 'Change request', 'Question'],
});
