/*
 * Checks which actions are offered for a record and what happens when one is chosen, from the
 * question through the request to the notice. The real offers, presets, page contexts and
 * comparison of versions run, while the server client, dialogs, notices and rights are fakes. Each
 * test builds its own setup, chooses an action by name as the phone's sheet would, and then reads
 * the calls that the fakes have recorded.
 */
import { TestBed } from '@angular/core/testing';
import { type ActivatedRoute, provideRouter } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { expect, test, vi } from 'vitest';
import { statusRules } from '../../../domain/records/action-rules.ts';
import { core } from '../../../domain/records/record-core.ts';
import { amount, number, person, text } from '../../../domain/records/fields.ts';
import type { LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { SpokenNotices } from '../../core/notices/spoken-notices.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { type FormDialog, FormDialogs } from '../forms/form-dialogs.ts';
import { type Kind, kind } from '../kinds/kind.ts';
import { mount, under } from '../kinds/mount.ts';
import { PageContexts } from '../kinds/page-context.ts';
import { RowContexts } from '../table/row-contexts.ts';
import { RecordActions } from './record-actions.ts';

interface Berth extends StoredRecord {
  name: string;
  pier_id: number;
  price?: number;
  keeper?: { user_profile_id: number | object };
  visits?: number;
  status: LookupRef;
  is_enabled: boolean;
  is_taken?: boolean;
  is_recordDisable?: boolean;
}
/**
 * `is_taken` separates two rules: a taken berth can be extended but not deleted, a free one the
 * other way round. `visits` is owned by the server, so a change in it alone must not stop a
 * decision.
 */
const berth = core<Berth>({
  path: 'berths',
  display: 'name',
  page: 'FACILITIES',
  fields: { name: text(), price: amount(), keeper: person(), visits: number({ owned: true }) },
  actions: {
    ...statusRules,
    DELETE: { when: ({ is_taken }) => !is_taken },
    extend: { right: 'EXTEND', when: ({ is_taken }) => !!is_taken },
  },
});
/**
 * The order of the actions matters, since the sheet and the view keep it. `price` is in the edit
 * form alone, which makes the comparison of versions look beyond the fields that the view shows.
 */
const berths = kind(berth, {
  title: '',
  base: '/berths',
  fields: {
    name: { label: 'Name' },
    price: { label: 'Price', in: ['edit'] },
    keeper: { label: 'Keeper' },
    visits: { label: 'Visits' },
  },
  status: { statuses: 'FACILITY_STATUSES', reasons: 'REASONS_FACILITY' },
  actions: {
    ACTIVATE: {},
    DELETE: { declined: 'reload' },
    EDIT: { sheet: { when: ({ is_enabled }) => is_enabled } },
    INACTIVATE: {},
    VIEW: {},
    PROLONG: { action: 'extend', ask: [{ name: 'days', label: '', control: 'number' }], toast: 'DONE', view: true },
    WATCH: { only: 'sheet', right: true, guest: 'sign-in', send: () => ({ watched: true }) },
  },
});
const ALL = 'VIEW EDIT DELETE ACTIVATE INACTIVATE EXTEND';
/**
 * Each call makes a new object with the same id, so tests can tell identity from equality. The
 * `updatedAt` of 9:00 is the version that requests are expected to name.
 */
const record = (more: Partial<Berth> = {}) =>
  ({ _id: 7, updatedAt: '9:00', pier_id: 3, status: { lookup_name: 'ACTIVE' }, is_enabled: true, ...more }) as Berth;

/**
 * The rights are a list separated by spaces, and the fake looks for whole names in it. An empty
 * string grants nothing, though actions with `right: true` are still offered.
 */
function setUp(rights = ALL, { shown = berths as Kind<Berth>, parent = undefined as unknown, isGuest = false } = {}) {
  const client = { patch: vi.fn(), run: vi.fn(), remove: vi.fn(async () => ({})), get: vi.fn() };
  const notices = { displaytoastMessage: vi.fn(), displayWarningMessage: vi.fn() };
  // Without a resolved value, `confirm` gives undefined, which counts as No. A test that wants a
  // Yes has to say so.
  const [confirm, accessDeniedPopup] = [vi.fn(), vi.fn()];
  // Stands for a person who enters 2 days and submits at once. The object it returns means that
  // the dialog was completed; undefined would mean that it was called off.
  const ask = async ({ submit }: FormDialog) => (await submit!.send!({ values: { days: 2 } } as never), {});
  const fakes = [
    [Collections, { of: () => client }],
    [UiUtilsService, notices],
    [Dialogs, { confirm }],
    [FormDialogs, { ask }],
    [AccountGate, { accessDeniedPopup }],
    [LoggerService, { setLoggerError: vi.fn() }],
    [RecordLookups, { getSelcetedEnterpriseObj: () => ({ enterprise_id: 1 }) }],
    [RowContexts, { now: () => ({ me: 1, now: new Date() }) }],
    [
      RightsService,
      { can: (_: string, right: string) => rights.split(' ').includes(right), validateAccess: () => isGuest },
    ],
  ];
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideRouter([]),
      provideTranslateService(),
      RecordActions,
      fakes.map(([provide, useValue]) => ({ provide, useValue })),
    ],
  });
  // The route has no `mode`, so a deletion is followed by reading the list again and not by going
  // back.
  const route = { snapshot: { data: { parent }, queryParams: {} } } as unknown as ActivatedRoute;
  const context = TestBed.inject(PageContexts).of(shown, route);
  const [actions, changed] = [TestBed.inject(RecordActions), vi.fn()];
  // The host has no `showError`, so refusals arrive as warning notices, where the tests can see
  // them.
  actions.attach({ context: () => context, changed });
  // The action must be on offer in the sheet for this row; otherwise there is no offer to perform
  // and the promise rejects.
  const choose = (name: string, row: Berth) =>
    actions.perform(
      actions.offered('sheet', row).find((offer) => offer.name === name)!,
      row,
    );
  return { actions, context, choose, client, notices, confirm, accessDeniedPopup, changed };
}

const inactive = { status: { lookup_name: 'INACTIVE' } as LookupRef };

// Each case gives the place, the role's rights, what differs from the usual record, and the names
// expected in order. With `is_taken`, DELETE drops out of the table and PROLONG comes last, as the
// catalogue has no place for it. In the fourth case EDIT is missing because its sheet condition
// asks for `is_enabled`.
test.each([
  ['sheet', ALL, {}, 'DELETE EDIT INACTIVATE VIEW WATCH'],
  ['table', ALL, {}, 'VIEW EDIT INACTIVATE DELETE'],
  ['view', ALL, {}, 'EDIT INACTIVATE'],
  ['sheet', ALL, { ...inactive, is_enabled: false }, 'ACTIVATE DELETE VIEW WATCH'],
  ['table', 'VIEW INACTIVATE', inactive, 'VIEW'],
  ['table', ALL, { is_taken: true }, 'VIEW EDIT INACTIVATE PROLONG'],
  ['view', 'VIEW EDIT', { is_taken: true }, 'EDIT'],
  // The catalogue greys View out for such a row, so the sheet has none.
  ['sheet', 'VIEW', { is_recordDisable: true }, 'WATCH'],
] as const)('the %s offers a role with %s for %j: %s', (place, rights, more, expected) => {
  const { actions } = setUp(rights);
  // Only `inTable` sorts by the catalogue; the other places keep the declared order.
  const offers = place === 'table' ? actions.inTable(record(more)) : actions.offered(place, record(more));
  expect(offers.map(({ name }) => name).join(' ')).toBe(expected);
});

test('a deletion waits for a yes, and the list is read again either way', async () => {
  const { actions, choose, client, confirm, changed, notices } = setUp();
  const shown = record();
  // The answer is No here. Nothing is removed, but `declined: 'reload'` still has the list read
  // again once.
  await choose('DELETE', shown);
  expect([client.remove.mock.calls, changed.mock.calls.length]).toEqual([[], 1]);
  expect(actions.isWaiting(shown)).toBe(false);
  confirm.mockResolvedValue(true);
  // It is told once the list shows it.
  let told = 0;
  // Notes how many toasts there were while the list is still being read. The extra turn would let
  // a toast slip in if the reading were not awaited.
  changed.mockImplementationOnce(async () => {
    await Promise.resolve();
    told = notices.displaytoastMessage.mock.calls.length;
  });
  await choose('DELETE', shown);
  expect([told, notices.displaytoastMessage.mock.calls.length]).toEqual([0, 1]);
  // Until the page has a newer one.
  expect([actions.isWaiting(shown), actions.isWaiting(record())]).toEqual([true, false]);
  // The removal names the id and the version that was shown. The two readings are the one after No
  // and the one after success.
  expect([client.remove.mock.calls, changed.mock.calls.length]).toEqual([[[7, '9:00']], 2]);
  // A 412 is not among the statuses that make the list read again, so the person only gets the
  // warning and no second toast.
  client.remove.mockRejectedValue('{"status":412}');
  await choose('DELETE', record());
  expect(notices.displaytoastMessage).toHaveBeenCalledOnce();
  expect(notices.displayWarningMessage).toHaveBeenCalledWith('COMMON_STATUS_CODES.412');
});

test('a record that was changed in the meantime is read again', async () => {
  const { choose, client, changed, notices } = setUp();
  // This 409 has a code but not the text that marks a changed version, so it is neither compared
  // nor sent again. The status alone makes the host read again.
  client.run.mockRejectedValue('{"status":409,"error":{"code":"NOT_POSSIBLE"}}');
  await choose('PROLONG', record({ is_taken: true }));
  expect(changed).toHaveBeenCalledOnce();
  expect(notices.displayWarningMessage).toHaveBeenCalledWith('VALIDATION_MESSAGES.NOT_POSSIBLE');
});

test('nobody decides about a price that has changed since, but a count or another way to show a person makes no difference', async () => {
  const { choose, client, changed, notices } = setUp();
  TestBed.inject(TranslateService).setTranslation('en', { ACTIONS: { LOOK_AGAIN: '{{changes}}!' } });
  TestBed.inject(TranslateService).use('en');
  const refusal = JSON.stringify({ status: 409, error: { text: CHANGED_MEANWHILE } });
  const taken = record({ is_taken: true, price: 8, keeper: { user_profile_id: 5 }, visits: 1 });
  // The first request is refused as outdated and the second succeeds, which is the path of a
  // silent retry.
  client.run.mockRejectedValueOnce(refusal).mockResolvedValueOnce({});
  // The newer version has the same keeper, now as an object with id 5, and one more visit. Neither
  // counts as a change made by people.
  client.get.mockResolvedValueOnce({
    ...taken,
    keeper: { user_profile_id: { _id: 5, f_name: 'Ada' } },
    visits: 2,
    updatedAt: '9:01',
  });
  await choose('PROLONG', taken);
  // The fourth argument is the version seen: the retry names 9:01, which has just been read, in
  // place of 9:00.
  expect(client.run.mock.calls.map((call) => call[3])).toEqual(['9:00', '9:01']);
  expect(notices.displayWarningMessage).not.toHaveBeenCalled();

  client.run.mockClear().mockRejectedValueOnce(refusal);
  // Now the price goes from 8 to 12, which a person has to look at before deciding again.
  client.get.mockResolvedValueOnce({ ...taken, price: 12, updatedAt: '9:02' });
  changed.mockClear();
  // `taken` still says 8 and 9:00, since actions work on a copy. One request and one reading of
  // the list show that nothing was sent again.
  await choose('PROLONG', taken);
  expect([client.run.mock.calls.length, changed.mock.calls.length]).toEqual([1, 1]);
  expect(notices.displayWarningMessage).toHaveBeenCalledWith('Price: 12.00!');
});

test('answers go to the named operation, once for a double press', async () => {
  const { choose, client, notices } = setUp();
  const taken = record({ is_taken: true });
  // The first call marks id 7 as busy before it waits for anything, so the second finds it there
  // and ends without a request.
  await Promise.all([choose('PROLONG', taken), choose('PROLONG', taken)]);
  expect(client.run.mock.calls).toEqual([['extend', { days: 2 }, 7, '9:00']]);
  expect(notices.displaytoastMessage.mock.calls).toEqual([['DONE']]);
});

test('what a list only shows is read out in the words of the record’s page', async () => {
  // The toast is declared for the view alone, so an action chosen in the sheet has none of its own
  // to display.
  const actions = { DOCK: { right: true, send: () => ({}), view: { toast: 'DOCKED' } } } as const;
  const { choose, notices } = setUp(ALL, { shown: { ...berths, actions } as Kind<Berth> });
  const say = vi.spyOn(TestBed.inject(SpokenNotices), 'say');
  await choose('DOCK', record());
  // The view's words are spoken instead, and no visible notice appears.
  expect([say.mock.calls, notices.displaytoastMessage.mock.calls]).toEqual([[['DOCKED']], []]);
});

test('a guest is asked to sign in instead', async () => {
  // The role has no rights at all, yet WATCH is offered because it needs none. Being a guest stops
  // it only once it is chosen.
  const { choose, client, accessDeniedPopup } = setUp('', { isGuest: true });
  await choose('WATCH', record());
  expect(accessDeniedPopup).toHaveBeenCalled();
  expect(client.patch).not.toHaveBeenCalled();
});

test('links stay inside a mount, also on a page whose address names no parent', () => {
  // The parent's id fills `pier_id` in queries and new values, and `:parentId` in the addresses.
  const shown = mount(berths, {
    base: '/piers/:parentId/berths',
    paths: { edit: '/piers/:id/berths/edit' },
    parent: under(berth, { key: 'pier_id', values: ({ _id }) => ({ pier_id: _id }) }),
  });
  // The parent's enterprise 2 is expected, not the 1 that the faked lookups give.
  const { context } = setUp(ALL, { shown, parent: { _id: 4, name: 'East', enterprise: { enterprise_id: 2 } } });
  expect(context).toMatchObject({
    parentName: 'East',
    parentQuery: [['pier_id', 4]],
    parentValues: { pier_id: 4 },
    enterprise: { enterprise_id: 2 },
  });
  // The parent of the page, 4, goes before the record's own `pier_id` of 3.
  expect(context.pathTo('view', record())).toBe('/piers/4/berths/7/view');
  // Without a parent in the route, the address takes 3 from the record.
  expect(setUp(ALL, { shown }).context.pathTo('list', record())).toBe('/piers/3/berths');
});
