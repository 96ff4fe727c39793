/*
 * Covers both halves of keeping unsent form input: what `storableInput` leaves for a browser to
 * store, and how a `FormStore` takes that back. The first test works on plain objects, the second
 * carries the input of one form into an editing form and then a creating one. `told` runs through
 * both restores, so their order matters.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { expect, it } from 'vitest';
import { lines, secret, text } from '../../../domain/records/fields.ts';
import { FormStore } from './form-store.ts';
import { storableInput } from './typed-input.ts';

const file = new File(['x'], 'x.png');

it('keeps what was changed, but no secrets and no files', () => {
  const specs = { name: text(), 'mail.password': secret(), accounts: lines({ fields: { key: secret() } }) };
  const before = {
    name: 'A',
    note: 'as it was',
    mail: { password: 'SET', host: 'a' },
    accounts: [{ _id: 1, key: 'SET', logo: 'folder' }],
    photo: 'folder',
    files: [],
  };
  // Each file gives way to what was stored: `photo` becomes 'folder' and `files` becomes [], both
  // equal to before, so they drop out. The second account has no `_id` to find a stored logo by,
  // which leaves {}.
  const own = {
    ...before,
    name: undefined,
    mail: { password: 'hush', host: 'b' },
    accounts: [
      { _id: 1, key: 'hush', logo: file, iban: '7' },
      { key: 'hush', logo: file },
    ],
    photo: file,
    files: [file],
  };
  expect(storableInput({ before, own }, specs)).toEqual({
    before: { name: 'A', mail: { host: 'a' }, accounts: [{ _id: 1, logo: 'folder' }] },
    own: { name: null, mail: { host: 'b' }, accounts: [{ _id: 1, logo: 'folder', iban: '7' }, {}] },
  });
});

it('comes back on top of what the form shows by now', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const form = (mode: 'create' | 'edit', values: object) =>
    TestBed.runInInjectionContext(() => new FormStore(values, () => ({ mode })));
  const cut = form('edit', { name: 'A', room: 'Hall', note: '' });
  expect(cut.typed()).toBeUndefined();
  cut.hasInput.set(true);
  cut.patch({ name: 'B', note: 'late' });
  const typed = storableInput(cut.typed()!, {});

  const told: string[] = [];
  const again = form('edit', { name: 'C', room: 'Pool', note: '' });
  again.register('name', { tellOther: () => !!told.push('name') });
  await again.restore(typed);
  // `name` was 'A' when typed over and is 'C' by now, hence the notice; `room` was never changed,
  // so 'Pool' stays.
  expect([again.values(), again.hasInput(), told]).toEqual([{ name: 'B', room: 'Pool', note: 'late' }, true, ['name']]);
  // A new record starts with other defaults each time, which nobody else has entered.
  const fresh = form('create', { name: '10:31' });
  fresh.register('name', { tellOther: () => !!told.push('default') });
  await fresh.restore(typed);
  expect([fresh.get('name'), told]).toEqual(['B', ['name']]);
});
