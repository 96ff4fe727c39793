import {
  proximityMessage,
  storedCoordinate,
  typedCoordinate,
  type ProximityMessage,
} from '../../../domain/messaging/proximity-message.ts';
import { dropFile } from '../../engine/files/stored-files.ts';
import { wrongFile } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';

/** The endings that the file store gives, by message type. Containers such as WebM hold sound or video. */
const ENDINGS: Readonly<Record<string, RegExp>> = {
  IMAGE: /\.(png|jpg|gif|webp|avif|heic|svg)$/,
  AUDIO: /\.(wav|m4a|mp3|aac|ogg|webm|mp4)$/,
  VIDEO: /\.(mov|mp4|webm|ogg)$/,
};

/** The file goes when the type changes, and a new one must be of the type. */
function fitFileToType(draft: Draft<ProximityMessage>, work: Work, before?: ProximityMessage): void {
  const { message_type, message_file_path: folder, message_file_name: file } = { ...before, ...draft };
  const type = message_type!.lookup_name;
  const isStored = file === before?.message_file_name;
  if (file && !isStored && !ENDINGS[type]?.test(file)) throw wrongFile('message_file_path');
  const goes = file && isStored && type !== before!.message_type.lookup_name;
  if (goes) {
    dropFile(work, proximityMessage, before!.enterprise.enterprise_id, { folder: folder!, file });
    Object.assign(draft, { message_file_path: '', message_file_name: '' });
  }
  draft.message_thumbnail_path = file && !goes && type === 'IMAGE' ? `${folder}/${file}` : '';
}

const declared = { application: 'MESSAGING', tables: ['beaconmessages'] };

export default [
  page('BEACON_MESSAGES', {
    ...declared,
    names: { en: 'Beacon messages', hd: 'बीकन संदेश', sp: 'Mensajes de baliza', te: 'బీకన్ సందేశాలు' },
    route: '/admin/beaconmessages/list',
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE'] },
    places: [{ menu: 'MESSAGES', icon: 'tower-broadcast', order: 70 }],
  }),
  // Its own right only shows the menu entry; the rights of the beacon messages govern both.
  page('PROXIMITY_MESSAGES', {
    ...declared,
    names: { en: 'Proximity messages', hd: 'निकटता संदेश', sp: 'Mensajes de proximidad', te: 'సామీప్య సందేశాలు' },
    route: '/proximitymessages/beaconmessages/list',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'MESSAGES', icon: 'location-crosshairs', order: 60 }],
  }),

  collection(proximityMessage, {
    beforeWrite({ draft, work, before }) {
      if (draft.geo_coordinates)
        draft.geo_coordinates = [0, 1].map((i) =>
          storedCoordinate(typedCoordinate(String(draft.geo_coordinates![i] ?? ''))),
        );
      if (draft.link_to_screen) draft.link_to_screen = { ...draft.link_to_screen, params: [] };
      fitFileToType(draft, work, before);
    },
  }),
];
