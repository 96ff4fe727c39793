import {
  date, digits, flag, image, list, lookup, number, object, reference, richText, secret, text, translations,
} from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../../domain/records/references.ts';

/** A record kind that has every sort of field, so that the engine can be tried without the rules of an area. */
export interface Boat extends TenantRecord {
  name: string;
  registration?: string;
  length_m?: number;
  places?: number;
  is_afloat: boolean;
  launched_on?: string;
  status?: LookupRef;
  skipper?: { _id: number; name: string };
  /** The ship that it is carried on. */
  mother_ship?: { _id: number; name: string };
  berth?: { pier?: string; number?: string };
  crew?: { name: string; role: string }[];
  tags?: string[];
  notes?: string;
  radio_key?: string;
  picture_path?: string;
  picture_name?: string;
  language_translations?: LanguageTranslationEntry[];
  /** Counted by the server. */
  trips?: number;
}

export const boat = core<Boat>({
  path: 'boats',
  display: 'name',
  search: ['name', 'registration', 'crew.name'],
  page: 'LOOKUP_CODES',
  json: 'BoatData',
  fields: {
    name: text({ required: true, max: 40 }),
    registration: digits(),
    length_m: number({ min: 1, max: 100 }),
    places: number(),
    is_afloat: flag(),
    launched_on: date(),
    status: lookup('USER_STATUSES'),
    skipper: reference('userprofiles'),
    mother_ship: reference('boats'),
    berth: object(),
    crew: list(),
    tags: list(),
    notes: richText(),
    radio_key: secret(),
    picture_path: image('boatPicture', 'picture_name'),
    language_translations: translations(),
  },
  indexed: ['name', 'status.lookup_name', 'places', 'is_afloat'],
  unique: [['registration']],
  tiles: { afloat: { is_afloat: true }, ashore: { is_afloat: false }, retired: { 'status.lookup_name': 'RETIRED' } },
});
