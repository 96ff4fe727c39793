import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { lastValueFrom, of, throwError } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { date, flag, image, text } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { PageNavigation } from '../../core/navigation/page-navigation.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { kind, type PageContext } from '../kinds/kind.ts';
import { RecordForm, type WantedForm } from './record-form.ts';

interface Booking extends StoredRecord {
  room: string;
  end: string;
  status: string;
  photo: string;
  is_over?: boolean;
  is_paid?: boolean;
}
const bookings = kind(
  core<Booking>({
    path: 'bookings',
    display: 'room',
    page: 'CACHE_SETTINGS',
    fields: { room: text(), end: date(), photo: image('photo', 'photo_name'), is_paid: flag() },
    decided: { made: ({ room }) => room === 'Agreed', about: ['end'] },
    actions: { EDIT: { when: ({ is_over }) => !is_over } },
  }),
  {
    title: '',
    base: '/bookings',
    fields: { room: { label: '' }, end: { label: '' }, photo: { label: '' } },
    create: {
      start: () => ({ room: 'Hall' }),
      codes: { TAKEN: 'ROOM_TAKEN' },
      buttons: [
        { label: 'DRAFT', body: { status: 'DRAFT' }, toast: 'KEPT' },
        { label: 'BOOK', body: { status: 'BOOKED' } },
      ],
    },
    variants: {
      copy: { saves: 'create', label: '' },
      extend: { saves: 'edit', label: '', action: 'extend', only: ['room', 'end'], fields: { room: { locked: true } } },
    },
  },
);
const enterprise = { enterprise_id: 1 };
/** Nothing that is there already is replaced unasked. */
const FIRST = { updatedAt: null };

async function open(wanted: Omit<WantedForm, 'context'>, acting = enterprise) {
  const write = vi.fn((_method: string, _path: string, _body: object, _options?: object) => of({ _id: 9 }));
  const record = {
    _id: 4,
    enterprise,
    room: 'Gym',
    end: 'May',
    status: 'CLOSED',
    photo: 'folder',
    is_over: false,
    updatedAt: '9:00',
  };
  const read = vi.fn(async () => record);
  const rest = {
    lastWrite: () => 0,
    read,
    write: (...sent: Parameters<typeof write>) => lastValueFrom(write(...sent)),
  };
  const [toast, returnOr] = [vi.fn(), vi.fn()];
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AuthService, useValue: rest },
      { provide: UiUtilsService, useValue: { displaytoastMessage: toast } },
      { provide: PageNavigation, useValue: { returnOr, changeEvent: vi.fn() } },
    ],
  });
  const context = {
    kind: bookings,
    enterprise: acting,
    parentValues: {},
    pathTo: () => '',
  } as unknown as PageContext<StoredRecord>;
  const state = TestBed.runInInjectionContext(() => new RecordForm(signal({ context, ...wanted })));
  await state.load();
  return { state, record, read, write, toast, returnOr };
}

test.each([
  [
    { mode: 'create' },
    'DRAFT',
    ['POST', 'api/v1/bookings', { enterprise, room: 'Hall', end: null, status: 'DRAFT', ...FIRST }, { adds: true }],
  ],
  [{ mode: 'edit', id: '4' }, undefined, ['PUT', 'api/v1/bookings/4', { room: 'Gym', end: 'May' }, { seen: '9:00' }]],
  [
    { mode: 'create', variant: 'copy', id: '4' },
    undefined,
    ['POST', 'api/v1/bookings', { enterprise, room: 'Gym', end: 'May', status: 'BOOKED', ...FIRST }, { adds: true }],
  ],
  [
    { mode: 'edit', variant: 'extend', id: '4' },
    undefined,
    ['PATCH', 'api/v1/bookings/4?action=extend', { end: 'May' }, { seen: '9:00' }],
  ],
] as const)('the form %o sends its own request, once', async (wanted, button, request) => {
  const { state, write, returnOr } = await open(wanted);
  expect(state.form.get('photo')).toBe(wanted.mode === 'edit' ? 'folder' : undefined);
  expect(await Promise.all([state.submit(button), state.submit(button)])).toEqual([true, false]);
  expect(write.mock.calls).toEqual([request]);
  expect(returnOr).toHaveBeenCalledOnce();
});

test('a copy belongs to the enterprise of its model, whoever makes it', async () => {
  const { state, write } = await open({ mode: 'create', variant: 'copy', id: '4' }, { enterprise_id: 0 });
  await state.submit();
  expect(write.mock.calls[0]![2]).toMatchObject({ enterprise });
});

test('a refusal is worded by the table of codes until something changes, and the values stay', async () => {
  const { state, write, toast, returnOr } = await open({ mode: 'create' });
  write.mockReturnValueOnce(throwError(() => JSON.stringify({ status: 409, error: { code: 'TAKEN' } })));
  expect(await state.submit()).toBe(false);
  expect([state.form.error(), state.form.busy(), state.form.get('room')]).toEqual(['ROOM_TAKEN', false, 'Hall']);
  expect([toast.mock.calls, returnOr.mock.calls]).toEqual([[], []]);
  state.form.set('room', 'Gym');
  expect(state.form.error()).toBe('');
});

test('files that fail after the record was made are no success, and trying again makes no second record', async () => {
  const { state, write, toast } = await open({ mode: 'create' });
  const saveUnsent = vi.fn<() => Promise<void>>().mockRejectedValueOnce(JSON.stringify({ status: 0 }));
  state.form.register('$files', { saveUnsent });
  expect([await state.submit(), await state.submit('DRAFT')]).toEqual([false, true]);
  expect(write.mock.calls.map(([method, path]) => `${method} ${path}`)).toEqual([
    'POST api/v1/bookings',
    'PUT api/v1/bookings/9',
  ]);
  expect(toast.mock.calls).toEqual([['KEPT']]);
});

test('a new record takes the place of one that is there already only if the person wants that', async () => {
  const { state, write } = await open({ mode: 'create' });
  const confirm = vi.spyOn(TestBed.inject(Dialogs), 'confirm').mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  const isThere = () => throwError(() => JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } }));
  write.mockImplementationOnce(isThere).mockImplementationOnce(isThere);
  expect([await state.submit(), state.form.get('room'), await state.submit()]).toEqual([false, 'Hall', true]);
  expect(confirm.mock.calls).toEqual([['FORMS.REPLACES'], ['FORMS.REPLACES']]);
  expect(write.mock.calls.map(([, , body]) => 'updatedAt' in body)).toEqual([true, true, false]);
});

test('an open form closes for who may no longer open its record, and for nobody else', async () => {
  const { state, record, read } = await open({ mode: 'edit', id: '4' });
  const failed = (status: number) => JSON.stringify({ status, error: { message: '' } });
  read.mockRejectedValueOnce(failed(0));
  await state.followAccess();
  expect(state.record()).toMatchObject({ room: 'Gym' });
  read.mockRejectedValueOnce(failed(404));
  await expect(state.followAccess()).rejects.toBe(failed(404));
  read.mockImplementationOnce(async () => {
    state.form.hasInput.set(true);
    state.form.set('room', 'Typed');
    return { ...record, end: 'June', updatedAt: '9:01' };
  });
  await state.followAccess();
  expect([state.form.get('room'), state.form.get('end')]).toEqual(['Typed', 'May']);
});

test('what somebody else has changed meanwhile stays, and the person decides where both have changed the same', async () => {
  const { state, record, read, write } = await open({ mode: 'edit', id: '4' });
  const told = vi.fn(() => true);
  state.form.register('room', { tellOther: told });
  const late = () => throwError(() => JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } }));
  const othersStore = (change: object) => read.mockResolvedValueOnce({ ...record, ...change });

  state.form.hasInput.set(true);
  state.form.set('room', 'Hall');
  write.mockReturnValueOnce(late());
  othersStore({ end: 'June', updatedAt: '9:01' });
  write.mockReturnValueOnce(late());
  othersStore({ end: 'July', room: 'Pool', updatedAt: '9:02' });
  expect(await state.submit()).toBe(false);
  expect([told.mock.calls.length, state.form.get('room'), state.form.get('end')]).toEqual([1, 'Hall', 'July']);
  expect(await state.submit()).toBe(true);
  expect(write.mock.calls.map(([, , body, options]) => ({ ...body, ...options }))).toEqual([
    { room: 'Hall', end: 'May', seen: '9:00' },
    { room: 'Hall', end: 'June', seen: '9:01' },
    { room: 'Hall', end: 'July', seen: '9:02' },
  ]);
});

test('a record that somebody else has closed is told in the form, which keeps what was entered', async () => {
  const { state, record, read, write } = await open({ mode: 'edit', id: '4' });
  state.form.set('room', 'Hall');
  write.mockReturnValueOnce(throwError(() => JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } })));
  read.mockResolvedValueOnce({ ...record, is_over: true, updatedAt: '9:01' });
  expect([await state.submit(), state.form.error(), state.form.get('room')]).toEqual([false, 'FORMS.CLOSED', 'Hall']);
  expect(write).toHaveBeenCalledOnce();
});

test('a record that somebody else has deleted is told in the form, which keeps what was entered', async () => {
  const { state, write } = await open({ mode: 'edit', id: '4' });
  state.form.set('room', 'Hall');
  write.mockReturnValueOnce(throwError(() => JSON.stringify({ status: 404, error: { message: 'Not found' } })));
  expect([await state.submit(), state.form.error(), state.form.get('room')]).toEqual([false, 'FORMS.GONE', 'Hall']);
});

// A control may show more than its own field.
test.each([{ room: 'Pool' }, { photo: 'other' }])(
  'nobody extends what has become %o since they saw it',
  async (change) => {
    const { state, record, read, write } = await open({ mode: 'edit', variant: 'extend', id: '4' });
    const refusal = () => throwError(() => JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } }));
    write.mockImplementationOnce(refusal).mockImplementationOnce(refusal);
    // A form stores flags that were never set as off, which changes nothing.
    const [same, other] = [
      { ...record, is_paid: false, updatedAt: '9:01' },
      { ...record, ...change, updatedAt: '9:02' },
    ];
    read.mockResolvedValueOnce(same).mockResolvedValueOnce(other);
    expect([await state.submit(), state.form.error()]).toEqual([false, 'FORMS.LOOK_AGAIN']);
    expect([write.mock.calls.length, state.form.values()]).toMatchObject([2, change]);
    expect(await state.submit()).toBe(true);
  },
);

test('nobody agrees by a status to what has changed since they have seen it', async () => {
  const { state, record, read, write } = await open({ mode: 'edit', id: '4' });
  const refusal = JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } });
  state.form.hasInput.set(true);
  state.form.set('room', 'Agreed');
  write.mockReturnValueOnce(throwError(() => refusal));
  read.mockResolvedValueOnce({ ...record, end: 'June', updatedAt: '9:01' });
  expect([await state.submit(), state.form.error(), state.form.get('end')]).toEqual([
    false,
    'FORMS.LOOK_AGAIN',
    'June',
  ]);
  expect([await state.submit(), write.mock.calls.length]).toEqual([true, 2]);
});
