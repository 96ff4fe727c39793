import { beforeEach, describe, expect, it } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { LookupOption } from '../../core/configuration/configuration-service.ts';
import { completed, preferenceFields, rowsPerPage } from './preference-fields.ts';
import { preferencesEnterprise } from './preferences-enterprise.ts';

const code = (lookup_id: number, lookup_name: string, description = ''): LookupOption => ({
  ID: lookup_id,
  NAME: lookup_name,
  lookup_id,
  lookup_name,
  description,
});
const IST = code(4, 'IST', '(UTC+05:30) Chennai, Mumbai');
const lists = { languages: [], codes: { TIME_ZONES: [IST], UI_THEMES: [code(1, 'BLUE'), code(2, 'DEFAULT')] } };

describe('the preferences form', () => {
  it('shows what a time zone covers and stores the zone itself', () => {
    const zone = preferenceFields(lists, undefined, true).find(({ name }) => name === 'default_timezone')!;
    const [option] = zone.options as LookupOption[];
    expect(option!.NAME).toBe('IST - (UTC+05:30) Chennai, Mumbai');
    expect((zone.store as (option: object) => unknown)(option!)).toEqual({
      lookup_id: 4,
      lookup_name: 'IST',
      description: IST.description,
    });
  });

  it('leaves what is stored as it is, and completes what the lists know better', () => {
    const stored = { default_timezone: { lookup_id: 4, lookup_name: 'IST' }, default_rows_per_page: 40 };
    const blue = { lookup_id: 1, lookup_name: 'BLUE' };
    expect(completed({ ...stored, default_theme: blue }, lists)).toEqual({
      default_timezone: { lookup_id: 4, lookup_name: 'IST', description: IST.description },
      default_rows_per_page: 40,
      default_theme: blue,
    });
    expect(completed(stored, lists).default_theme).toEqual({ lookup_id: 2, lookup_name: 'DEFAULT' });
    expect(completed(stored, { languages: [], codes: {} })).toEqual(stored);
  });

  it('saves the rows of a page as a number', () => {
    expect([{ ID: '25', NAME: '25' }, '25', 25, undefined].map(rowsPerPage)).toEqual([25, 25, 25, undefined]);
  });
});

describe('the lookups of the preferences form', () => {
  beforeEach(() => {
    localStorage.setItem(storageKeysEnum.ENTERPRISE, JSON.stringify({ _id: 1, enterprise_id: 1 }));
    localStorage.setItem(storageKeysEnum.SELECTED_ENTERPRISE, '2');
  });
  it.each([
    ['/tenants/enterprises/enterprise-create', '1'],
    ['/people/me/myprofile-edit/9?x=1', '1'],
    ['/tenants/enterprises/9/enterprise-edit', '9'],
    ['/tenants/enterprises/9/branch-create', '9'],
    ['/people/users/9/edit', '2'],
  ])('on %s are those of enterprise %s', (path, enterprise) => {
    expect(String(preferencesEnterprise(path, '9'))).toBe(enterprise);
    localStorage.removeItem(storageKeysEnum.SELECTED_ENTERPRISE);
    if (enterprise === '2') expect(preferencesEnterprise(path, '9')).toBe(1);
  });
});
