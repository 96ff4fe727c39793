/*
 * Pins down how stored options, defaults and sent changes are combined, in both directions:
 * `valuesOf` from option to form and `optionWith` from form to option. The cases share a bare
 * declaration, which they spread and extend where they need a core, defaults or a list.
 */
import { expect, test } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { flag } from '../../../domain/records/fields.ts';
import { optionWith, valuesOf } from './settings-values.ts';
import { settings } from './settings.ts';

const plain = settings({ page: 'CACHE_SETTINGS', title: '', base: '', module: '', option: 'calls', fields: {} });
/**
 * Only the parts that the functions read are filled in, hence the cast.
 */
const holding = (configoption_json: ConfigOption['configoption_json']) =>
  ({ configoption_json, description: 'Welcome' }) as ConfigOption;

test('a section changes its own settings and leaves the others', () => {
  const before = holding({ calls: { most: 4, hidden: 1, service: { lookup_id: 1, note: 'old' } }, languages: [1, 2] });
  const sent = { calls: { most: null, service: { lookup_id: 2 } }, languages: [3] };
  // `hidden` was not sent and stays 1, and null is stored as a value. The lookup is replaced
  // whole, so its old `note` goes, and so is the list: [3], not [1, 2, 3].
  expect(optionWith(plain, before, sent)).toEqual({
    configoption_name: 'calls',
    description: 'Welcome',
    configoption_json: { calls: { most: null, hidden: 1, service: { lookup_id: 2 } }, languages: [3] },
  });
});

test('what is stored holds over the defaults', () => {
  const declared = {
    ...plain,
    core: { fields: { 'calls.on': flag(true) } },
    defaults: { calls: { most: 4, least: 2 } },
  };
  // `on` comes from the core's field, `least` from the defaults, and the stored 9 beats the
  // default 4.
  expect(valuesOf(declared, holding({ calls: { most: 9 } }))['calls']).toEqual({ on: true, most: 9, least: 2 });
});

test('a list, the description and the picture stay out of each other', () => {
  const list = { ...plain, listAs: 'entries' };
  expect(valuesOf(list, holding([1]))).toMatchObject({ entries: [1], configoption_description: 'Welcome' });
  const sent = { entries: [1, 2], configoption_description: null, removed_files: ['configoption_image_path'] };
  expect(optionWith(list, holding([1]), sent)).toMatchObject({
    configoption_json: [1, 2],
    description: '',
    removed_files: ['configoption_image_path'],
  });
});
