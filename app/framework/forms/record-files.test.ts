import { expect, test } from 'vitest';
import { image, images, text } from '../../../domain/records/fields.ts';
import { changedFiles } from './record-files.ts';

const core = {
  path: 'boats',
  display: 'name',
  fields: {
    name: text(),
    photos: images('boatPhotos'),
    'berth.map': image('berthMap', 'berth.map_name'),
    picture: image('boatPicture', 'picture_name'),
  },
};
const file = new File(['x'], 'a.png');

test.each([
  ['what was stored is left alone', { picture: 'assets/boats', berth: {} }, undefined, []],
  ['a new file goes in its own part', { picture: file, berth: { map: 'assets/boats' } }, { boatPicture: file }, []],
  ['a removed one is named', { picture: null, berth: { map: file } }, { berthMap: file }, ['picture']],
])('%s', (_name, values, parts, removed) => {
  expect(changedFiles(core, ['name', 'berth.map', 'picture'], { name: null, ...values })).toEqual({ parts, removed });
});

test('of several files the new ones are sent and the dropped ones named', () => {
  const [a, b] = [{ file_name: 'a.png' }, { file_name: 'b.png' }];
  expect(changedFiles(core, ['photos'], { photos: [{ ...b }, file, file] }, { photos: [a, b] })).toEqual({
    parts: { boatPhotos: [file, file] },
    removed: ['photos/a.png'],
  });
});
