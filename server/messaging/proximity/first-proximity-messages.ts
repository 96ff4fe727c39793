import { readFile } from 'node:fs/promises';
import { beacon } from '../../../domain/facilities/sites/beacon.ts';
import { proximityMessage } from '../../../domain/messaging/proximity-message.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';

/** By facility: title, text, and the picture if there is one. */
const MESSAGES: Readonly<Record<string, readonly [string, string, string?]>> = {
  Library: [
    'New books on the first shelf',
    'This term’s reading list has arrived. Each pupil may borrow three books.',
    'books',
  ],
  Gymnasium: ['Indoor shoes only, please', 'The floor has just been sealed. Outdoor shoes stay in the changing rooms.'],
  'Science lab': ['Goggles on from here', 'Goggles and coats hang to the left of the door.'],
  'Main gate': ['Visitors sign in here', 'Ask the gatehouse for a badge and a safety vest.', 'quay'],
  Canteen: ['Soup of the day is free', 'Show this message at the till, Monday to Friday from 11:30.'],
};

const picture = (name: string) => readFile(new URL(`../../admin/tenants/pictures/scenes/${name}.svg`, import.meta.url));

export default seed('proximity messages', 32, async ({ work, add, lookup, daysFromNow }) => {
  for (const { _id, enterprise, beacon_name, facility, facility_type } of await work.records.find(beacon)) {
    const [message_title, message_description, scene] = MESSAGES[facility!.facility_name] ?? [];
    if (!message_title) continue;
    const place =
      scene &&
      (await keepFile(work, proximityMessage, { public: true }, enterprise.enterprise_id, await picture(scene), 'svg'));
    await add(proximityMessage, {
      enterprise,
      beacon: { beacon_id: _id, beacon_name, facility, facility_type },
      beacon_promotion: !!scene,
      message_title,
      message_description,
      message_type: lookup('MESSAGE_TYPES', scene ? 'IMAGE' : 'TEXT'),
      start_datetime: daysFromNow(-7, 6),
      end_datetime: daysFromNow(scene ? 21 : 90, 16),
      link_to_screen: { screen_type: lookup('SCREEN_TYPES', 'APPLICATION'), navigation_path: '/home/home', params: [] },
      ...(place && {
        message_file_path: place.folder,
        message_file_name: place.file,
        message_thumbnail_path: `${place.folder}/${place.file}`,
      }),
    });
  }
});
