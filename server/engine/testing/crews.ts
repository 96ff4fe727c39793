import type { Actor } from '../../../domain/records/actor.ts';
import { number, object, text } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../domain/records/references.ts';
import { workflow, type HistoryEntry } from '../../../domain/records/workflow.ts';
import { collection } from '../records/collection.ts';
import { boat, type Boat } from './boat.ts';

/** A person's place on a boat: it has states, a number, an owner and counters on its parent. */
export interface CrewPlace extends TenantRecord {
  boat_id: number;
  sailor: { user_profile_id: number };
  ticket: string;
  luggage_kg?: number;
  status: LookupRef;
  is_aboard: boolean;
  boarded_at?: string;
  reason?: string;
  log?: HistoryEntry[];
}

export const BOAT_IS_FULL = 2028;

const isSkipper = (_place: CrewPlace, { me }: Actor, ship?: Boat) => ship?.created_by?._id === me;

export const crewPlace = core<CrewPlace>({
  path: 'crewplaces',
  display: 'ticket',
  page: boat.page,
  fields: {
    boat_id: number({ required: true }),
    sailor: object(),
    luggage_kg: number({ decimals: true }),
    reason: text({ max: 20 }),
  },
  owners: ['sailor.user_profile_id'],
  parent: { core: boat, by: 'boat_id' },
  numbered: { ticket: { prefix: 'T-', digits: 3 } },
  counters: [
    {
      on: boat,
      by: 'boat_id',
      count: { count_aboard: (place) => place.is_aboard, luggage_kg: (place) => place.luggage_kg },
    },
  ],
  workflow: workflow<CrewPlace, 'INACTIVE' | 'ACTIVE' | 'DEACTIVATE', Boat>({
    field: 'status',
    lookup: 'USER_STATUSES',
    flags: { ACTIVE: 'is_aboard' },
    start: 'INACTIVE',
    history: 'log',
    transitions: {
      board: {
        from: ['INACTIVE'],
        to: 'ACTIVE',
        who: [isSkipper, 'EDIT'],
        when: (_place, _actor, ship) => ship?.is_afloat === true,
        refuse: (_place, _actor, ship) => ship!.count_aboard! >= ship!.places! && BOAT_IS_FULL,
        stamp: 'boarded_at',
      },
      leave: [
        { from: ['INACTIVE'], to: 'DEACTIVATE', who: ['owner'], takes: ['reason'], body: { status: 'LEFT' } },
        { from: ['ACTIVE'], to: 'DEACTIVATE', who: [isSkipper], takes: ['reason'], body: { status: 'LEFT' } },
      ],
    },
  }),
});

export const crewPlaces = collection(crewPlace, {
  access: { read: 'members', write: 'own', fields: ['boat_id', 'sailor', 'luggage_kg', 'reason'] },
});
