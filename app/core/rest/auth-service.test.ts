import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test, vi } from 'vitest';
import { eventTopicsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { errorText } from '../../../domain/records/error-text.ts';
import { API_END_POINT } from '../environment.ts';
import { EventBusService } from '../event-bus.ts';
import { SharedService } from '../shared-service.ts';
import { type ApiError, parseApiError } from './api-error.ts';
import { AuthService, cacheGroup } from './auth-service.ts';
import { ResponseCache } from './response-cache.ts';

const BASE = 'https://server/';
const TEAMS = 'api/v1/teams?type=list';
let rest: AuthService;
let server: HttpTestingController;
let loader: boolean[];

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem(storageKeysEnum.TOKEN, 'mine');
  vi.useFakeTimers({ now: 0 });
  TestBed.resetTestingModule().configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), { provide: API_END_POINT, useValue: BASE }],
  });
  loader = [];
  vi.spyOn(TestBed.inject(SharedService), 'emitChangeLoadersV2').mockImplementation((on) => void loader.push(on));
  rest = TestBed.inject(AuthService);
  server = TestBed.inject(HttpTestingController);
});

/** Collects all that a stream delivers. */
const valuesOf = (path: string, force = false, seconds?: number) => {
  const values: unknown[] = [];
  rest.getApiCall(path, force, '', seconds).subscribe((value) => values.push(value));
  return values;
};
const answer = (body: unknown) => server.expectOne(BASE + TEAMS).flush(body as object);

test.for([
  ['the usual time', undefined, 100],
  ['the usual time, when asked for none', 0, 100],
  ['its own time', 300, 300],
] as const)('a reply is kept for %s', ([, seconds, kept]) => {
  valuesOf(TEAMS, false, seconds);
  answer(['first']);
  expect(loader).toEqual([true, false]);

  vi.setSystemTime((kept - 1) * 1000);
  expect(valuesOf(TEAMS, false, seconds)).toEqual([['first']]);
  server.expectNone(BASE + TEAMS);
  expect(loader.filter(Boolean)).toHaveLength(1);

  vi.setSystemTime((kept + 1) * 1000);
  valuesOf(TEAMS, false, seconds);
  answer(['second']);
});

test('a forced read gives what is known at once and the fresh reply after it; the promise waits for the last', async () => {
  const first = valuesOf(TEAMS, true);
  answer(1);
  const both = valuesOf(TEAMS, true);
  expect(both).toEqual([1]);
  answer(2);
  const last = rest.getApiCallAsync(TEAMS, true);
  answer(3);
  expect([first, both, await last]).toEqual([[1], [1, 2], 3]);

  rest.clearAllApiCache();
  expect(valuesOf(TEAMS)).toEqual([]);
  answer(4);
});

test('what was read before a write to its collection is not shown again', async () => {
  vi.setSystemTime(1000);
  valuesOf(TEAMS);
  answer('before');
  vi.setSystemTime(2000);
  const written = rest.write('POST', 'api/v1/players', {});
  server.expectOne(`${BASE}api/v1/players`).flush({}, { headers: { stale: 'players,teams' } });
  await written;
  vi.setSystemTime(2001);
  const after = valuesOf(TEAMS);
  answer('after');
  expect(after).toEqual(['after']);
  vi.setSystemTime(3000);
  expect([valuesOf(TEAMS), after]).toEqual([['after'], ['after']]);

  const cache = TestBed.inject(ResponseCache);
  cache.set('draft', 'typed');
  loader = [];
  rest.outdateReplies();
  expect([valuesOf(TEAMS), loader, cache.get('draft')]).toEqual([[], [true], 'typed']);
  answer('later');
});

test('failures arrive as text, keep the earlier entry and take the loader away', async () => {
  valuesOf(TEAMS);
  answer('known');
  const refused = rest.getApiCallAsync(TEAMS, true).catch(parseApiError);
  server.expectOne(BASE + TEAMS).flush({ code: '2011' }, { status: 401, statusText: 'No' });
  const offline = rest.getApiCallAsync('api/v1/events').catch(parseApiError);
  server.expectOne(`${BASE}api/v1/events`).error(new ProgressEvent('error'));
  expect([await refused, await offline]).toMatchObject([{ status: 401, error: { code: '2011' } }, { status: 0 }]);
  expect(JSON.parse(String(await refused))).toMatchObject({ status: 401, error: { code: '2011' } });
  expect(loader.at(-1)).toBe(false);
  expect(valuesOf(TEAMS)).toEqual(['known']);
});

test('whoever has sent a new record and gets no answer is told that it may be there, unless they were offline', async () => {
  const fail = async (method: 'POST' | 'PUT', isOnline: boolean, status = 0, body: object | null = null) => {
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
    const failed = rest.write(method, 'api/v1/players', {}, { adds: method === 'POST' }).catch(parseApiError);
    online.mockRestore();
    const request = server.expectOne(`${BASE}api/v1/players`);
    if (status) request.flush(body, { status, statusText: 'Failed' });
    else request.error(new ProgressEvent('error'));
    return errorText((await failed) as ApiError).line;
  };
  const noConnection = 'COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED';
  expect([await fail('POST', true), await fail('POST', true, 502)]).toEqual(Array(2).fill('REFUSALS.UNANSWERED'));
  expect(await fail('POST', true, 504, { text: 'REFUSALS.MAYBE_SAVED' })).toBe('REFUSALS.MAYBE_SAVED');
  expect([await fail('POST', false), await fail('PUT', true)]).toEqual([noConnection, noConnection]);
});

test('the token travels with reads and writes, is read again when the session changes, and stays away where none belongs', () => {
  const sent = (url: string) => server.expectOne(BASE + url).request.headers.get('token');
  valuesOf('api/v1/a');
  rest.postApiCall('api/v1/b', {}).subscribe();
  rest.getApiCallWithOutToken('api/v1/c').subscribe();
  rest.patchApiCallWithoutToken('api/v1/d', {}).subscribe();
  expect(['a', 'b', 'c', 'd'].map((name) => sent(`api/v1/${name}`))).toEqual(['mine', 'mine', null, null]);

  localStorage.setItem(storageKeysEnum.TOKEN, 'theirs');
  TestBed.inject(EventBusService).publish(eventTopicsEnum.Counts);
  valuesOf('api/v1/e');
  expect(sent('api/v1/e')).toBe('theirs');
});

test('a session ends when its own token is refused, not by an earlier one or by a request without any', () => {
  const ended = vi.fn();
  rest.sessionEnded.subscribe(ended);
  const refuse = (name: string) =>
    server.expectOne(`${BASE}api/v1/${name}`).flush(null, { status: 401, statusText: 'No' });
  const ignore = { error: () => undefined };
  rest.getApiCall('api/v1/late').subscribe(ignore);
  localStorage.setItem(storageKeysEnum.TOKEN, 'theirs');
  TestBed.inject(EventBusService).publish(eventTopicsEnum.Counts);
  rest.getApiCallWithOutToken('api/v1/open').subscribe(ignore);
  rest.getApiCall('api/v1/own').subscribe(ignore);
  refuse('late');
  refuse('open');
  expect(ended).not.toHaveBeenCalled();
  refuse('own');
  expect(ended).toHaveBeenCalledOnce();
});

test('published files come from the bucket, media from the asset store, and both from the app when there is neither', () => {
  const read = (path: string) => {
    rest.getSyncApiCall(path).subscribe();
    return server.expectOne((request) => request.url.endsWith(path)).request.url;
  };
  expect(read('x.json')).toBe('x.json');
  localStorage.setItem(storageKeysEnum.S3_URL, 'https://media/');
  expect(read('x.json')).toBe('https://media/x.json');
  localStorage.setItem(storageKeysEnum.S3BUCKETURL, 'https://bucket/');
  expect([read('y.json'), read('y.png')]).toEqual(['https://bucket/y.json', 'https://media/y.png']);
});

test('the replies of one collection belong together', () => {
  expect(['v1/events?a=1', 'v1/events/7?b', 'assets/x?y'].map(cacheGroup)).toEqual(['events', 'events/7', 'assets/x']);
});
