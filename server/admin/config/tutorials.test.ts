import { expect, it } from 'vitest';
import type { Tutorial } from '../../../domain/admin/config/tutorial.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');

const FILES = {
  pdf: '%PDF-1.4 text',
  bmp: 'BM1234\0\0\0\0pixels',
  mp4: '\0\0\0\x14ftyp3gp4',
  svg: '<svg xmlns="http://www.w3.org/2000/svg"></svg>',
  text: 'BMX tricks for beginners',
};
const record = { tutorial_name: 'Booking a room', version: '1', description: 'In three steps.' };
const form = (kind?: keyof typeof FILES, more = {}) =>
  admin.form(
    ['TutorialData', { ...record, ...more }],
    ...(kind ? [['tutorialImage', 'tutorialImage', FILES[kind]] as const] : []),
  );

it.each([
  ['pdf', 200, 400],
  ['bmp', 200, 200],
  ['mp4', 200, 200],
  ['svg', 400, 400],
  ['text', 400, 400],
  [undefined, 400, 200],
] as const)(
  'judges a file by its content: %s answers %i when new and %i as a replacement',
  async (kind, made, changed) => {
    const { _id } = await admin.post('tutorials', form('pdf'));
    const answers = [
      await admin.ask('POST', 'tutorials/', form(kind)),
      await admin.ask('PUT', `tutorials/${_id}`, form(kind)),
    ];
    expect(answers.map(({ status }) => (status < 300 ? 200 : status))).toEqual([made, changed]);
    expect((await admin.get<Tutorial>(`tutorials/${_id}`)).tutorial_file_name).toMatch(
      changed === 200 && kind ? kind : 'pdf',
    );
  },
);

it('hides a disabled tutorial from members, and lets no other role than the three keep them', async () => {
  const [member, platform] = [await server.signIn('ridge.member'), await server.signIn('super.admin')];
  const { _id } = await admin.post('tutorials', form('pdf', { is_enabled: false }));
  expect((await member.ask('GET', `tutorials/${_id}`)).status).toBe(404);
  expect((await platform.ask('POST', 'tutorials', form('pdf'))).status).toBe(403);
});
