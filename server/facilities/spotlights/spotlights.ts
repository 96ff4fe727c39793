import { extname } from 'node:path';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { imagesOf, spotlight, type FacilitySpotlight } from '../../../domain/facilities/spotlights/spotlight.ts';
import { dropFile, keepFile } from '../../engine/files/stored-files.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { targetPages } from './target-pages.ts';

/** The screen gets a copy, so that it keeps its picture when the facility's is removed. */
export async function copyImage(work: Work, enterpriseId: number, imageUrl: string) {
  const content = await work.server.publicFiles.read(imageUrl);
  if (!content) throw notValid('image_path');
  const kept = await keepFile(work, spotlight, { public: true }, enterpriseId, content, extname(imageUrl).slice(1));
  return { image_path: kept.folder, image_name: kept.file };
}

async function takeExistingImage(
  draft: Draft<FacilitySpotlight>,
  imageUrl: string,
  work: Work,
  before?: FacilitySpotlight,
) {
  const place = (await work.records.get(facility, (before ?? draft).facility!.facility_id))!;
  const enterpriseId = place.enterprise.enterprise_id;
  if (!imagesOf(place).some((one) => one.imageUrl === imageUrl)) throw notValid('image_path');
  if (before?.image_name)
    dropFile(work, spotlight, enterpriseId, { folder: before.image_path!, file: before.image_name });
  Object.assign(draft, await copyImage(work, enterpriseId, imageUrl));
}

export default collection(spotlight, {
  sort: 'facility.facility_name$1',
  pick: { by: ['facility.facility_name', 'facility.facility_id'], sort: '_id$1' },
  reads: {
    pages: {
      right: 'VIEW',
      run: async ({ work, query }) =>
        targetPages(work)
          .map(({ id, page, names }) => ({
            ID: id,
            NAME: names[query['language'] as keyof typeof names] ?? names.en,
            page_name: page,
          }))
          .sort((a, b) => a.NAME.localeCompare(b.NAME)),
    },
  },

  adapt({ body: { existing_image: _, ...body }, before }) {
    const { image_path, image_name } = body;
    const isChosen = typeof image_name === 'string' && image_name !== '' && image_name !== before?.image_name;
    return isChosen ? { ...body, existing_image: `${String(image_path)}/${image_name}` } : body;
  },
  async beforeWrite({ draft, work, before }: BeforeWrite<FacilitySpotlight>) {
    const { existing_image } = draft;
    delete draft.existing_image;
    // An upload wins over a choice.
    if (existing_image && !draft.image_name) await takeExistingImage(draft, existing_image, work, before);
  },
});
