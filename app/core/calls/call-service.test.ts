import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { CallSignal } from '../../../domain/messaging/call-signals.ts';
import { Collections } from '../rest/collections.ts';
import { SocketService } from '../sockets/socket-service.ts';
import { AudioService } from './audio-service.ts';
import { CallService } from './call-service.ts';

const SELF = 57;
const owen = { f_name: 'Owen', l_name: 'Pratt' } as CallSignal['user'];

let calls: CallService;
let sound: string;
let emitted: [event: string, payload: unknown][];
let requests: [action: string, body: unknown][];
let dialogs: { closed: Subject<boolean | undefined>; open: boolean }[];
let rooms: Map<string, Subject<unknown>>;
const navigate = vi.fn();

const room = (name: string) => rooms.get(name) ?? rooms.set(name, new Subject()).get(name)!;
const ring = async (data: CallSignal) => {
  room('own').next({ msg: { data } });
  await vi.dynamicImportSettled();
};
const openDialogs = () => dialogs.filter((dialog) => dialog.open).length;
const state = () => ({ sound, alerts: openDialogs(), title: document.title });
const QUIET = { sound: 'off', alerts: 0, title: 'Tavrin' };

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  localStorage.setItem(storageKeysEnum.LOG_IN_USER_ID, String(SELF));
  [sound, emitted, requests, dialogs, rooms] = ['off', [], [], [], new Map()];
  navigate.mockClear();
  const fakes: [unknown, object][] = [
    [
      SocketService,
      {
        init: () => undefined,
        connected: new Subject<void>(),
        subscribeForAudioVideoCall: () => room('own'),
        subscribeEvent: room,
        emitEvent: (event: string, payload: unknown) => emitted.push([event, structuredClone(payload)]),
      },
    ],
    [AudioService, { preload: () => undefined, play: () => (sound = 'on'), stop: () => (sound = 'off') }],
    [
      MatDialog,
      {
        open: () => {
          const dialog = { closed: new Subject<boolean | undefined>(), open: true };
          dialog.closed.subscribe(() => (dialog.open = false));
          dialogs.push(dialog);
          return { afterClosed: () => dialog.closed, close: () => dialog.open && dialog.closed.next(undefined) };
        },
      },
    ],
    [Router, { navigate }],
    [TranslateService, { instant: (key: string) => key }],
    [Collections, { of: () => ({ run: async (action: string, body: unknown) => void requests.push([action, body]) }) }],
  ];
  TestBed.resetTestingModule().configureTestingModule({
    providers: fakes.map(([provide, useValue]) => ({ provide, useValue })),
  });
  calls = TestBed.inject(CallService);
  calls.subscribeForAudioVideoCall(SELF);
});
afterEach(() => {
  vi.useRealTimers();
});

test('a signal with a room and no status rings, and what ends it depends on whose call it is', async () => {
  await ring({ room: '', user: owen });
  await ring({ room: 'k3Tz', user: owen, status: 'intitatorCanceled' });
  expect(state()).toEqual(QUIET);

  const ends: [what: string, end: () => void, rings: boolean][] = [
    ['the caller gives up', () => void ring({ room: 'k3Tz', status: 'intitatorCanceled' }), false],
    ['the caller of another call gives up', () => void ring({ room: 'other', status: 'intitatorCanceled' }), true],
    [
      'answered on another device',
      () => room(`${SELF},k3Tz`).next({ msg: { user_profile_id: SELF, status: 'callanswered' } }),
      false,
    ],
    [
      'declined on another device',
      () => room(`${SELF},k3Tz`).next({ msg: { user_profile_id: SELF, status: 'callcanceled' } }),
      false,
    ],
    [
      'answered by somebody else',
      () => room(`${SELF},k3Tz`).next({ msg: { user_profile_id: 58, status: 'callanswered' } }),
      true,
    ],
    ['another status', () => room(`${SELF},k3Tz`).next({ msg: { user_profile_id: SELF, status: 'left' } }), true],
    ['signing out', () => calls.unSubscribeForSocketCall(), false],
  ];
  for (const [what, end, rings] of ends) {
    calls.subscribeForAudioVideoCall(SELF);
    await ring({ room: 'k3Tz', user: owen });
    expect(state(), what).toEqual({ sound: 'on', alerts: 1, title: 'Owen Pratt - CALL.INCOMING_CALL' });
    end();
    expect(openDialogs(), what).toBe(rings ? 1 : 0);
    if (!rings) expect(state(), what).toEqual(QUIET);
  }
  vi.advanceTimersByTime(calls.ANSWER_POPUP_TIMEOUT);
  expect([emitted, requests]).toEqual([[], []]);
});

test('answering opens the call and silences the other devices', async () => {
  await ring({ room: 'k3Tz', user: owen });
  dialogs[0]!.closed.next(true);
  await vi.advanceTimersByTimeAsync(calls.ANSWER_POPUP_TIMEOUT);
  expect(navigate).toHaveBeenCalledExactlyOnceWith(['/call', 'k3Tz']);
  expect(emitted).toEqual([['callstatus$send', { msg: { room: 'k3Tz', status: 'callanswered' } }]]);
  expect([state(), requests]).toEqual([QUIET, []]);
});

test.each(['before', 'after'])('who is in a call isn’t rung into it: the ring comes %s that', async (when) => {
  if (when === 'before') await ring({ room: 'k3Tz', user: owen });
  calls.join('k3Tz');
  if (when === 'after') await ring({ room: 'k3Tz', user: owen });
  await vi.advanceTimersByTimeAsync(calls.ANSWER_POPUP_TIMEOUT);
  expect([state(), requests]).toEqual([QUIET, []]);
  expect(emitted).toEqual([['callstatus$send', { msg: { room: 'k3Tz', status: 'callanswered' } }]]);
  calls.leave();
  await ring({ room: 'k3Tz', user: owen });
  expect(openDialogs()).toBe(1);
  calls.unSubscribeForSocketCall();
});

test.for<[what: string, status: string, change: string, events: string[]]>([
  ['unanswered', 'not available', 'NOT_AVAILABLE', ['userCallerTune', 'callertune$status']],
  ['declined', 'callcanceled', 'REJECTED', ['callstatus$send', 'userCallerTune', 'callertune$status']],
])('a call that is %s is told to the caller once and recorded as missed', async ([what, status, change, events]) => {
  const counted: string[] = [];
  calls.missedCallCount.subscribe((text) => counted.push(text));
  await ring({ room: 'k3Tz', user: owen });
  if (what === 'declined') dialogs[0]!.closed.next(false);
  await vi.advanceTimersByTimeAsync(calls.ANSWER_POPUP_TIMEOUT);

  expect(emitted.map(([event]) => event)).toEqual(events);
  expect(emitted.at(-1)![1]).toMatchObject({ msg: { room: 'k3Tz', status } });
  expect(requests).toMatchObject([
    ['status', { room: 'k3Tz', status: change }],
    ['start', { Name: 'User', Id: [SELF], roomnumber: 'k3Tz', status: 'NOT_AVAILABLE', intiated_user: 'Pratt Owen' }],
  ]);
  expect(counted).toEqual(['missed_calls_count']);
  expect(state()).toEqual(QUIET);
});

test('a second call takes the place of the first, which is missed', async () => {
  await ring({ room: 'first', user: owen });
  await ring({ room: 'second', user: owen });
  expect(openDialogs()).toBe(1);
  expect(requests.map(([action]) => action)).toEqual(['status', 'start']);
  room(`${SELF},first`).next({ msg: { user_profile_id: SELF, status: 'callanswered' } });
  expect(openDialogs()).toBe(1);
  room(`${SELF},second`).next({ msg: { user_profile_id: SELF, status: 'callanswered' } });
  expect(state()).toEqual(QUIET);
});

test('the sign-in reply leaves the call token and settings; a new cool-off period counts from the next token on', () => {
  vi.setSystemTime(new Date(2026, 11, 19, 16, 45));
  const generalConfigOptions = {
    jitsi_service: 'own',
    jitsi_domain_url: 'meet.example.org',
    cool_of_period_in_hours: 48,
  };
  const reply = {
    body: { callToken: 'a.b.c', user: { generalsettings: { configoption_json: { generalConfigOptions } } } },
  } as never;
  calls.setJassCallDetails(reply);
  const kept = () =>
    [storageKeysEnum.CALL_TOKEN, storageKeysEnum.CALL_DATA_TIME, storageKeysEnum.JITSI_DOMAIN].map((key) =>
      localStorage.getItem(key),
    );
  expect(kept()).toEqual(['a.b.c', '20-Dec-2026 16:45', 'meet.example.org']);
  calls.setJassCallDetails(reply);
  expect(kept()[1]).toBe('21-Dec-2026 16:45');
});
