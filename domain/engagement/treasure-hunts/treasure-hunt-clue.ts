import { isLatLng } from '../../facilities/sites/floor-files.ts';
import { translationSpecs } from '../../facilities/spotlights/spotlight.ts';
import type { Actor } from '../../records/actor.ts';
import { flag, image, lines, list, number, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { RADII, treasureHunt, type Circle, type TextTranslation, type TreasureHunt } from './treasure-hunt.ts';
import { huntStatus, type HuntStatus } from './hunt-status.ts';

export const VALIDATION_KINDS = ['is_gps_enabled', 'is_text_enabled', 'is_qr_enabled', 'is_spotlight_enabled'] as const;
export type ValidationKind = (typeof VALIDATION_KINDS)[number];

export interface ClueTranslation extends TextTranslation {
  /** The clue's display name when the entry was added. */
  clue_display_name?: string;
  title: string;
}

type Named = { _id: number; display_name: string };

export interface TreasureHuntClue extends TenantRecord, Partial<Record<ValidationKind, boolean>> {
  treasure_hunt_id: Named;
  next_clue_id?: Named | null;
  name: string;
  display_name: string;
  /** The riddle. */
  title: string;
  /** The hint, which opens after the countdown. */
  description?: string;
  hint_countdown_seconds?: number | null;
  facility?: { facility_id: number; facility_name: string } | null;
  /** Where players find it; a clue that is found by its key alone needs none. */
  visibility?: Circle;
  /** What players find at the place, and type. It never leaves the clue's own pages. */
  clue_key?: string;
  image_path?: string;
  image_name?: string;
  is_enabled: boolean;
  language_translations?: ClueTranslation[];

  /** In replies: the hunt's status, and the clue's position in the chain if players reach it. */
  status?: HuntStatus;
  step?: number;
}

export const CLUE_LOOP = 1201;

/** The clues from the first one along their links, disabled ones included. */
export function chainOf<Clue extends Pick<TreasureHuntClue, '_id' | 'next_clue_id'>>(
  firstId: number | null | undefined,
  clues: readonly Clue[],
): Clue[] {
  const unvisited = new Map<number | null | undefined, Clue>(clues.map((clue) => [clue._id, clue]));
  const chain: Clue[] = [];
  for (let clue = unvisited.get(firstId); clue; clue = unvisited.get(clue.next_clue_id?._id)) {
    unvisited.delete(clue._id);
    chain.push(clue);
  }
  return chain;
}

export const playedChain = (firstId: number | null | undefined, clues: readonly TreasureHuntClue[]) =>
  chainOf(firstId, clues).filter(({ is_enabled }) => is_enabled);

/** Only a position and a key can be checked, so a clue without either would end every run. */
export const isSolvable = (clue: { is_gps_enabled?: boolean | null; is_text_enabled?: boolean | null }): boolean =>
  !!(clue.is_gps_enabled || clue.is_text_enabled);

const isFoundByPosition = ({ is_gps_enabled }: Partial<TreasureHuntClue>) => !!is_gps_enabled;

/** The chain is fixed once the hunt has started. */
const whileAhead = {
  when: (_clue: TreasureHuntClue, { now }: Actor, hunt?: TreasureHunt) =>
    !hunt || huntStatus(hunt, now) === 'YET_TO_START',
};

export const treasureHuntClue = core<TreasureHuntClue>({
  path: 'treasurehuntclues',
  page: 'TREASURE_HUNT_CLUES',
  json: 'TreasureHuntClueData',
  display: 'display_name',
  search: ['name', 'display_name', 'title'],
  fields: {
    treasure_hunt_id: reference('treasurehunts', { copy: ['display_name'], required: true, fixed: true }),
    next_clue_id: reference('treasurehuntclues', {
      copy: ['display_name'],
      within: { 'treasure_hunt_id._id': 'treasure_hunt_id._id' },
    }),
    name: text({ required: true, max: 80 }),
    display_name: text({ required: true, max: 80 }),
    title: text({ required: true, max: 300 }),
    description: text({ max: 2000 }),
    hint_countdown_seconds: number({ min: 0, max: 3600 }),
    facility: reference('facilities', { id: 'facility_id', copy: ['facility_name'] }),
    visibility: object(),
    'visibility.geo_coordinates': list({ required: isFoundByPosition }),
    'visibility.radius_meters': number({ ...RADII, required: isFoundByPosition }),
    is_gps_enabled: flag(true),
    is_text_enabled: flag(false),
    is_qr_enabled: flag(false),
    is_spotlight_enabled: flag(false),
    clue_key: text({ max: 80, required: ({ is_text_enabled }: Partial<TreasureHuntClue>) => !!is_text_enabled }),
    image_path: image('image', 'image_name', { public: true }),
    is_enabled: flag(true),
    language_translations: lines<ClueTranslation>({
      removed: 'deleted_translation_ids',
      unique: ['language.language_id', 'clue_display_name'],
      fields: { ...translationSpecs, clue_display_name: text({ max: 80 }), title: text({ required: true, max: 300 }) },
    }),
  },
  rules: [
    (clue) => (isSolvable(clue) ? undefined : 'TREASURE_HUNTS.NOT_SOLVABLE'),
    ({ visibility: { geo_coordinates: point } = {} as Circle }) =>
      !point?.length || isLatLng(point) ? undefined : { text: NOT_VALID, field: 'visibility.geo_coordinates' },
  ],
  indexed: ['treasure_hunt_id._id'],
  parent: { core: treasureHunt, by: 'treasure_hunt_id._id' },
  actions: { CREATE: whileAhead, DELETE: whileAhead, ACTIVATE: whileAhead, INACTIVATE: whileAhead },
});
