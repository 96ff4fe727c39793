import { expect, it } from 'vitest';
import type { ProximityMessage } from '../../../domain/messaging/proximity-message.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const codes = await server.visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
const type = (name: string) => codes['MESSAGE_TYPES']!.find(({ lookup_name }) => lookup_name === name);
const message = {
  message_title: 'Audio tour',
  message_type: type('AUDIO'),
  start_datetime: '2027-03-01T09:00:00.000Z',
  end_datetime: '2027-03-01T09:00:00.000Z',
  geo_coordinates: ['+12.5'],
  beacon_promotion: true,
};
const add = (changes: object, file = 'ID3 sound') =>
  admin.ask(
    'POST',
    'beaconmessages',
    admin.form(['beaconmessagesData', { ...message, ...changes }], ['messageFile', 'tour.mp3', file]),
  );

it.each([
  ['an end before the start', { end_datetime: '2027-03-01T08:59:00.000Z' }],
  ['a latitude beyond the pole', { geo_coordinates: ['91', '0'] }],
  ['a sound for a picture', { message_type: type('IMAGE') }],
  ['a file for a text', { message_type: type('TEXT') }],
])('refuses %s', async (_what, changes) => expect((await add(changes)).status).toBe(400));

it('keeps what a form does not send, and drops the file with its type', async () => {
  const stored = (await add({})).body as ProximityMessage;
  const file = `/${stored.message_file_path}/${stored.message_file_name}`;
  const change = (changes: object) => admin.put<ProximityMessage>(`beaconmessages/${stored._id}`, changes);
  expect(await change({ message_title: 'Tour', message_file_path: '../..', message_file_name: 'x' })).toMatchObject({
    geo_coordinates: ['%2B12.5', ''],
    beacon_promotion: true,
    message_file_name: stored.message_file_name,
  });
  expect((await admin.ask('GET', file)).status).toBe(200);
  expect((await change({ message_type: type('TEXT') })).message_file_name).toBe('');
  expect((await admin.ask('GET', file)).status).toBe(404);
});
