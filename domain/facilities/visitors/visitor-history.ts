import { list, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

interface Person {
  user_profile_id: number;
  f_name: string;
  l_name: string;
}

export interface VisitorActivity {
  beacon: { beacon_id: number; beacon_name: string };
  facility: { facility_id: number; facility_name: string };
  /** Who entered the facility into the system. */
  facility_owner?: Person;
  kiosk_id?: string;
  /** The server's time. A visit that is sent without one is new. */
  visitedAt?: string;
}

/** Where one person has been, oldest visit first. */
export interface VisitorHistory extends TenantRecord {
  visitor: Person;
  visitor_activities: VisitorActivity[];
  /** What the person was registered for at the first visit. */
  event?: { event_id: number; event_name: string; venue_details?: string };
}

export const visitorHistory = core<VisitorHistory>({
  path: 'visitorshistory',
  page: 'VISITOR_HISTORY',
  display: 'visitor.f_name',
  search: ['visitor.f_name', 'visitor.l_name', 'event.event_name'],
  fields: { visitor: object(), visitor_activities: list() },
  owners: ['visitor.user_profile_id'],
  unique: [['visitor.user_profile_id']],
  indexed: ['visitor.f_name'],
});
