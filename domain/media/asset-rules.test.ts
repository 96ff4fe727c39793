import { expect, it } from 'vitest';
import { endedBy, periodFault, priceAt, type AssetPriceEntry } from './asset-price.ts';
import { fileNameOf, playbackOf, youTubeIdOf } from './asset-rules.ts';
import { relatedOne } from './asset-tags.ts';
import type { DigitalAsset } from './digital-asset.ts';

const june = (time: string) => new Date(`2027-06-${time}Z`).toISOString();
const period = (start: string, end: string, more = {}) =>
  ({ start_datetime: june(start), end_datetime: june(end), price: 2, ...more }) as AssetPriceEntry;

it.for([
  ['inside it', '07T12:00', '07T12:00'],
  ['before it', '01T00:00', '10T00:00'],
  ['in the minute of its start', '05T00:00:30', '10T00:00'],
  ['after it', '11T00:00', '10T00:00'],
] as const)('ends an older period at the start of a new one only when that lies inside: %s', ([, start, end]) => {
  expect(endedBy([period('05T00:00', '10T00:00')], period(start, '20T00:00'))[0]!.end_datetime).toBe(june(end));
});

it('needs a period of at least a minute', () => {
  expect(periodFault(period('05T10:00:05', '05T10:00:55'))).toBeDefined();
  expect(periodFault(period('05T10:00', '05T10:30'))).toBeUndefined();
});

it('charges the latest running period that is not on hold', () => {
  const entries = [
    period('01T00:00', '20T00:00'),
    period('05T00:00', '10T00:00', { price: 0 }),
    period('01T00:00', '30T00:00', { price: 9, is_hold: true }),
  ];
  const prices = ['02', '06', '25'].map((day) => priceAt(entries, new Date(june(`${day}T00:00`)))?.price);
  expect(prices).toEqual([2, undefined, undefined]);
});

it.for([
  ['VIDEO', { is_paid: true }, true, false, { file: 'f/main', isPreview: false }],
  ['VIDEO', { preview_file_name: 'short' }, true, false, { file: 'f/main', isPreview: true, seconds: 10 }],
  ['VIDEO', { preview_file_name: 'short' }, true, true, { file: 'f/short', isPreview: true }],
  ['IMAGE', { is_paid: true }, true, true, { file: 'f/main', isPreview: false }],
  ['AUDIO', { preview_file_name: 'short' }, false, false, { file: 'f/short', isPreview: true }],
  ['VIDEO', {}, false, true, { isPreview: false }],
] as const)('plays %s %o, viewable %s, preview wanted %s', ([lookup_name, details, is_viewable, wanted, expected]) => {
  const digital_asset_details = { file_path: 'f', file_name: 'main', ...details };
  const asset = { digital_asset_type: { lookup_name }, is_viewable, digital_asset_details } as DigitalAsset;
  expect(playbackOf(asset, wanted)).toEqual(expected);
});

it.for([
  ['https://www.youtube.com/watch?v=abcdefghijk&t=4', 'abcdefghijk'],
  ['https://youtu.be/abcdefghijk', 'abcdefghijk'],
  ['https://notyoutube.com/watch?v=abcdefghijk', undefined],
  ['https://youtube.com/watch?v=../../other', undefined],
] as const)('embeds %s', ([address, id]) => expect(youTubeIdOf(address)).toBe(id));

it('filters by the most specific record', () => {
  expect(relatedOne({ sport: 1, team: 2, athlete: '' })).toEqual(['team', 2]);
});

it('names a file like its asset, as any device can store it', () => {
  const digital_asset_details = { file_name: '57da1fa8.tar.webm' };
  expect(fileNameOf({ title: ' Final: Reds / Blues ', digital_asset_details } as DigitalAsset)).toBe(
    'Final Reds Blues.webm',
  );
});
