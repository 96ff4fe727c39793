import { flag, image, text } from '../../records/fields.ts';
import { namedText } from '../../records/named-text.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** A sport that enterprises can take up. */
export interface Sport extends TenantRecord {
  /** Its key, which never changes. */
  sport_name: string;
  display_name: string;
  description?: string;
  sport_image?: { name: string; file_path: string };
}

export type SportRef = Pick<Sport, '_id' | 'sport_name' | 'display_name'>;

/** The group of the app's texts that has the names of sports. */
export const SPORT_TEXTS = 'SPORTS';
/** What the person's language calls a sport. One without a translation, or with a name of its own, keeps its name. */
export const sportText = (name: string, translate: (key: string) => string): string =>
  namedText(SPORT_TEXTS, name, translate);

export const sport = core<Sport>({
  path: 'sports',
  display: 'display_name',
  search: ['display_name', 'sport_name'],
  page: 'SPORTS',
  json: 'SportsData',
  fields: {
    sport_name: text({ required: true, fixed: 'kept', max: 80 }),
    display_name: text({ texts: SPORT_TEXTS, required: true, max: 80 }),
    description: text({ max: 2000 }),
    'sport_image.file_path': image('sportImage', 'sport_image.name', { public: true }),
    is_enabled: flag(true),
  },
  indexed: ['display_name', 'sport_name'],
  unique: [['sport_name']],
});
