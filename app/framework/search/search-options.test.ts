import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import type { AdvancedSearchConfig } from '../../../domain/admin/config/module-settings.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { SearchOptions } from './search-options.ts';

const files = { language: () => 'en', getDynamicJsonByPath: vi.fn() };
const rest = { read: vi.fn() };
const field = (config: Partial<AdvancedSearchConfig>) => config as AdvancedSearchConfig;
const [open, closed] = [
  { ID: 1, NAME: 'Open' },
  { ID: 2, NAME: 'Closed' },
];

let options: SearchOptions;
beforeEach(() => {
  localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '7');
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: PublishedFiles, useValue: files },
      { provide: AuthService, useValue: rest },
      { provide: ConfigurationService, useValue: { getFilteredDynamicJSONData: async () => [closed] } },
    ],
  });
  options = TestBed.inject(SearchOptions);
});

test('a file gives its list, the list that the field depends on, or all of its lists', async () => {
  const url = 'assets/enterprises/${enterpriseId}/codes/en.json';
  files.getDynamicJsonByPath.mockResolvedValue({ STATES: [open], NONE: null, TYPES: [closed] });
  expect(await options.all(field({ url }), {})).toEqual([open, closed]);
  expect(files.getDynamicJsonByPath).toHaveBeenLastCalledWith('assets/enterprises/7/codes/', 'en.json');
  expect(await options.all(field({ url, is_dependency: true, dependency_value: 'TYPES' }), {})).toEqual([closed]);
  files.getDynamicJsonByPath.mockResolvedValue([open]);
  expect(await options.all(field({ url }), {})).toEqual([open]);
});

test('the server is asked for the parent and the enterprise, each put in once', async () => {
  rest.read.mockResolvedValue({ rows: [open] });
  const url = 'api/v1/states?country_id=${parentFieldId}&in=${enterpriseId}&raw=${enterpriseId}';
  const state = field({ url, parent_field: 'country' });
  expect(await options.all(state, { country: 91 })).toEqual([open]);
  await options.matching(state, {}, [], 'a&b');
  expect(rest.read.mock.calls.map(([path]) => path)).toEqual([
    'api/v1/states?country_id=91&in=7&raw=${enterpriseId}&search=',
    'api/v1/states?country_id=&in=7&raw=${enterpriseId}&search=a%26b',
  ]);
});
