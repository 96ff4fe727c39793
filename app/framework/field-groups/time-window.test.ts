/*
 * Runs the layout from `timeWindow` in a real `FormStore` with one `FieldState` per field, so a
 * change to one field passes through to the others as the layout declares. `windowOf` builds that
 * form and returns three handles: one to change a field, one to read the body that would be sent,
 * and one to read the end's fault. The clock stands still, which makes each proposed moment
 * predictable.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { FieldState } from '../forms/field-state.ts';
import { bodyOf } from '../forms/form-body.ts';
import type { Values } from '../forms/form-field.ts';
import { FormStore } from '../forms/form-store.ts';
import { fieldList } from './field-group.ts';
import { type TimeWindow, timeWindow } from './time-window.ts';

/**
 * The day is a single digit, as the zero before it is fixed: `at('01:30', 6)` is
 * 2027-01-06T01:30:00.000Z.
 */
const at = (time: string, day = 5) => `2027-01-0${day}T${time}:00.000Z`;

beforeEach(() => {
  // Only `Date` is faked, so timers still run. The 42 seconds show that the present is cut to the
  // whole minute, 10:00.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-05T10:00:42Z') });
  TestBed.resetTestingModule().configureTestingModule({
    providers: [provideTranslateService(), { provide: ConfigurationService, useValue: { lookupOptions: () => [] } }],
  });
});
afterEach(() => void vi.useRealTimers());

function windowOf(declared: Partial<TimeWindow<Values>>, stored?: Values) {
  const layout = fieldList(timeWindow({ start: 'start', end: 'end', ...declared }));
  return TestBed.runInInjectionContext(() => {
    // A stored record puts the form in edit mode, where start and end are not proposed anew.
    const form = new FormStore(stored, () => ({ mode: stored ? 'edit' : 'create' }));
    const states = new Map(layout.map((field) => [field.name, new FieldState(signal(field), signal(form))]));
    TestBed.tick();
    return {
      change(name: string, value: unknown) {
        states.get(name)!.change(value);
        TestBed.tick();
      },
      body: () => bodyOf(form, layout).body,
      fault: () => form.follow(states.get('end')!.declared().check),
    };
  });
}
const BOOKING = { duration: { name: 'length', parts: true }, step: 5, zone: true };

// The start is 10:00 throughout unless changed. An end of 11:02 the next day is 1502 minutes
// later, rounded up to the step of 5: 1505, or 1 day, 1 hour and 5 minutes. A duration of 0 falls
// back to the default 120.
test.each([
  ['nothing', 'length', 120, { start: at('10:00'), end: at('12:00'), length: 120, days: 0, hours: 2, minutes: 0 }],
  ['the start', 'start', at('23:30'), { end: at('01:30', 6), length: 120 }],
  ['the duration', 'length', 1505, { end: at('11:05', 6), days: 1, hours: 1, minutes: 5 }],
  ['the duration to 0', 'length', 0, { end: at('12:00'), length: 120 }],
  ['the end', 'end', at('11:02', 6), { end: at('11:05', 6), length: 1505 }],
  ['the end to just before the hour', 'end', at('10:58'), { end: at('11:00'), hours: 1, minutes: 0 }],
])('a new window after changing %s', (_what, name, value, sent) => {
  const { change, body, fault } = windowOf(BOOKING);
  change(name, value);
  expect(body()).toMatchObject(sent);
  expect(fault()).toBeUndefined();
});

test('an end that is not after the start is a fault, and the duration stays', () => {
  const { change, body, fault } = windowOf({ ...BOOKING, fault: 'REVERSED' });
  change('end', at('10:00'));
  expect([fault(), body()['length']]).toEqual(['REVERSED', 120]);
  // One minute after the start is enough to clear the fault, and the step makes it 5.
  change('end', at('10:01'));
  expect([fault(), body()['length']]).toEqual([undefined, 5]);
});

// The length of 60 puts the end at 11:00, so moving the start there leaves no time between them.
test('without a duration the end stays where it is', () => {
  const { change, body, fault } = windowOf({ length: 60, fault: 'REVERSED' });
  change('start', at('11:00'));
  expect([body(), fault()]).toEqual([{ start: at('11:00'), end: at('11:00') }, 'REVERSED']);
});

test('a stored window is kept until a zone is chosen, which starts it anew with the same duration', () => {
  const stored = { start: at('08:00', 1), end: at('08:47', 1), closes: null };
  const { change, body } = windowOf({ zone: true, duration: { name: 'length' }, alsoNow: ['closes'] }, stored);
  // Emptying the zone changes nothing; only the choice that follows moves the window to 10:00,
  // with the 47 minutes from 08:00 to 08:47 kept.
  change('$zone', null);
  expect(body()).toEqual({ ...stored, length: 47 });
  change('$zone', { ID: 7, description: '(UTC+05:30) Kolkata' });
  expect(body()).toEqual({ start: at('10:00'), end: at('10:47'), closes: at('10:00'), length: 47 });
});
