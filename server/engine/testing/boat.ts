import { distinct, future, lastDays, mine, past } from '../../../domain/records/criteria.ts';
import {
  color,
  amount,
  date,
  datetime,
  digits,
  files,
  flag,
  image,
  lines,
  list,
  lookup,
  number,
  object,
  person,
  reference,
  richText,
  secret,
  text,
  translations,
  type StoredFile,
} from '../../../domain/records/fields.ts';
import { endsAfter } from '../../../domain/records/period-rules.ts';
import { core } from '../../../domain/records/record-core.ts';
import type {
  LanguageTranslationEntry,
  LookupRef,
  NamedPerson,
  TenantRecord,
} from '../../../domain/records/references.ts';

interface Repair {
  _id: number;
  work: string;
  cost?: number;
  ordered_by?: string;
  is_paid: boolean;
  done_by?: NamedPerson;
  spare_from?: { _id: number; name: string };
}

/** A record kind that has every sort of field, so that the engine can be tried without the rules of an area. */
export interface Boat extends TenantRecord {
  name: string;
  registration?: string;
  hull_number?: string;
  builder?: { _id: number; name: string };
  origin?: { yard?: string; notes?: string };
  length_m?: number;
  places?: number;
  is_afloat: boolean;
  launched_on?: string;
  laid_up_at?: string;
  status?: LookupRef;
  skipper?: { _id: number; name: string };
  /** The ship that it is carried on. */
  mother_ship?: { _id: number; name: string };
  /** Another boat of the same mother ship. */
  tender_id?: number;
  tender_name?: string;
  owners?: NamedPerson[];
  repairs?: Repair[];
  berth?: { pier?: string; number?: string };
  crew?: { name: string; role: string }[];
  tags?: string[];
  notes?: string;
  hull_color?: string;
  radio_key?: string;
  insured_from?: string;
  insured_until?: string;
  insurer?: string;
  picture_path?: string;
  picture_name?: string;
  papers?: StoredFile[];
  language_translations?: LanguageTranslationEntry[];
  /** Counted by the server. */
  trips?: number;
  count_aboard?: number;
  luggage_kg?: number;
  /** In replies. */
  is_own?: boolean;
}

const isFree = ({ tags }: Boat) => !tags?.includes('seized');

export const boat = core<Boat>({
  path: 'boats',
  display: 'name',
  search: ['name', 'registration', 'crew.name'],
  page: 'LOOKUP_CODES',
  json: 'BoatData',
  actions: {
    EDIT: { when: isFree },
    DELETE: { when: isFree },
    Sail: { when: isFree },
    Paint: { right: 'EDIT', who: ({ is_own }) => is_own === true },
    ACTIVATE: { right: 'ACTIVATE' },
    INACTIVATE: { right: 'INACTIVATE' },
  },
  fields: {
    name: text({ required: true, max: 40 }),
    registration: digits(),
    hull_number: text({ fixed: true }),
    builder: reference('boats', { copy: ['name'], fixed: 'kept' }),
    'origin.yard': text({ fixed: 'kept' }),
    'origin.notes': text(),
    length_m: number({ min: 1, max: 100, decimals: true }),
    places: number(),
    is_afloat: flag(),
    launched_on: date(),
    laid_up_at: datetime(),
    status: lookup('USER_STATUSES'),
    skipper: object(),
    mother_ship: reference('boats', { copy: ['name'], by: 'name' }),
    tender_id: reference('boats', {
      flat: true,
      copy: { tender_name: 'name' },
      within: { 'mother_ship._id': 'mother_ship._id' },
    }),
    owners: person({ many: true }),
    repairs: lines<Repair>({
      fields: {
        work: text({ required: true }),
        cost: amount(),
        ordered_by: text({ fixed: 'kept' }),
        is_paid: flag(),
        done_by: person(),
        spare_from: reference('boats', { copy: ['name'] }),
      },
      unique: ['work'],
      removed: 'removed_repair_ids',
      rules: [({ is_paid, cost }) => (is_paid && !cost ? { text: 'UNPAID', field: 'cost' } : undefined)],
      canEdit: ({ is_paid }) => !is_paid,
      canRemove: ({ is_paid }) => !is_paid,
    }),
    berth: object(),
    crew: list(),
    tags: list(),
    notes: richText(),
    hull_color: color(),
    radio_key: secret(),
    insured_from: date(),
    insured_until: date(),
    insurer: text({ min: 2, max: 80, required: ({ insured_until }: Partial<Boat>) => !!insured_until }),
    picture_path: image('boatPicture', 'picture_name', { public: true }),
    papers: files('boatPapers', { most: 3 }),
    language_translations: translations(),
  },
  rules: [
    endsAfter('insured_from', 'insured_until', { or: 'sameDay' }),
    ({ launched_on }) =>
      launched_on && launched_on < '1950'
        ? { text: 'BOATS.TOO_OLD', values: { year: 1950 }, field: 'launched_on' }
        : undefined,
  ],
  indexed: ['name', 'status.lookup_name', 'places', 'is_afloat', 'berth.pier'],
  unique: [['registration']],
  tiles: {
    afloat: { is_afloat: true },
    ashore: { is_afloat: false },
    retired: { 'status.lookup_name': 'RETIRED' },
    piers: distinct('berth.pier'),
    statuses: distinct('status.lookup_name'),
  },
  tabs: {
    MINE: { 'created_by._id': mine },
    LAUNCHED: { launched_on: past },
    PLANNED: { launched_on: future },
    NEW: { launched_on: lastDays(7) },
    SOON: { launched_on: { days: [0, 7] } },
    IN_SERVICE: { launched_on: { not: future }, laid_up_at: { not: past } },
    NOTABLE: [{ places: 100 }, { tags: 'fast' }],
  },
  period: { start: 'launched_on', end: 'laid_up_at' },
});
