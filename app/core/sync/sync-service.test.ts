/*
 * Runs SyncService with the real HTTP client on top of a fake backend and a file system held in
 * memory. A test fills the bucket and media, starts a run, and compares the files on the device,
 * the stored completion flag and the requested paths. The backend answers a request for a page's
 * list of files from the same bucket that it serves the files from, so one record describes both.
 * Requests are counted to show when a copy is reused instead of fetched.
 */
import {
  HttpBackend,
  HttpErrorResponse,
  HttpResponse,
  provideHttpClient,
  type HttpRequest,
} from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { beforeEach, expect, test } from 'vitest';
import type { SyncedFiles } from '../../../domain/admin/config/synced-files.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { DeviceFiles } from '../platform/device-files.ts';
import { Platform } from '../platform/platform.ts';
import { SyncService, type SyncedPage } from './sync-service.ts';

const DATA = 'file:///device/';
const FOLDER = 'assets/enterprises/3';

/** The device's files by their whole path; a folder is there as long as something is in it, or once it was made. */
class FilesInMemory implements Partial<DeviceFiles> {
  readonly files = new Map<string, string>();
  readonly folders = new Set<string>();

  dataFolder = async () => DATA;
  exists = async (path: string) => this.files.has(path) || this.folders.has(path) || this.#below(path).length > 0;
  /**
   * Names are relative to the folder: for "x/media" the file "x/media/a.png" gives "a.png".
   */
  names = async (folder: string) => this.#below(folder).map((path) => path.slice(folder.length + 1));
  readText = async (path: string) => this.files.get(path)!;
  /**
   * A Blob is kept as the word "picture", so that tests can compare contents as plain strings.
   */
  write = async (path: string, content: string | Blob) =>
    void this.files.set(path, typeof content === 'string' ? content : 'picture');
  makeFolder = async (path: string) => void this.folders.add(path);
  removeFile = async (path: string) => void this.files.delete(path);
  /**
   * Rejects for a missing folder, so a first sync only succeeds if the service tolerates having
   * nothing to remove.
   */
  removeFolder = async (folder: string) => {
    if (!(await this.exists(folder))) throw new Error('No such folder');
    this.folders.delete(folder);
    for (const path of this.#below(folder)) this.files.delete(path);
  };
  /**
   * Refuses an occupied target, so the service has to remove the earlier copy before it moves the
   * new one into place.
   */
  moveFolder = async (from: string, to: string) => {
    if (await this.exists(to)) throw new Error('Something is there');
    this.folders.add(to);
    // Keeps the part below the folder: moving "d/sports" to "a/sports" turns
    // "d/sports/list/en.json" into "a/sports/list/en.json".
    for (const path of this.#below(from)) this.files.set(to + path.slice(from.length), this.files.get(path)!);
    await this.removeFolder(from);
  };
  /**
   * The "/" after the folder keeps "sports" from also matching a neighbour such as "sports2".
   */
  #below = (folder: string) => [...this.files.keys()].filter((path) => path.startsWith(`${folder}/`));
}

const page = (name: string, published?: string, more: Partial<SyncedPage> = {}): SyncedPage => ({
  module: { page_id: 1, page_name: name, page_display_name: name },
  file_path: `${FOLDER}/${name.toLowerCase()}`,
  last_published_date: published,
  sync_settings: { is_enabled: true },
  ...more,
});

let device: FilesInMemory;
let sync: SyncService;
/** The asset bucket, by path; a file without content can't be read. */
let bucket: Record<string, string | undefined>;
let media: SyncedFiles['media'];
let requested: string[];

/**
 * A path with "page=" gets the list of that page's files plus the current media; another path gets
 * the file itself. A bucket entry whose value is undefined is still listed but answers 404, which
 * is how a download fails halfway.
 */
const answer = (request: HttpRequest<unknown>) => {
  const path = request.url.replace(/^https?:\/\/[^/]+\//, '');
  requested.push(path);
  const name = /page=(\w+)/.exec(path)?.[1];
  // The page name SPORTS selects the paths that start with "assets/enterprises/3/sports/".
  const files = Object.keys(bucket).filter((file) => file.startsWith(`${FOLDER}/${name?.toLowerCase()}/`));
  const body = name
    ? ({ files, media } satisfies SyncedFiles)
    : bucket[path] && request.responseType === 'blob'
      ? new Blob([bucket[path]])
      : bucket[path];
  return body === undefined ? throwError(() => new HttpErrorResponse({ status: 404 })) : of(new HttpResponse({ body }));
};
const run = (...pages: SyncedPage[]) => sync.setIntialFolders(DATA, 3, true, pages);
const completed = () => localStorage.getItem(storageKeysEnum.SYNC_COMPLETED);
const copied = () =>
  Object.fromEntries([...device.files].map(([path, content]) => [path.replace(DATA + FOLDER, ''), content]));

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem(storageKeysEnum.S3_URL, 'http://bucket/');
  // The device must be new before the providers below take it. The bucket and media are looked up
  // on each request instead, so tests may replace them later.
  [device, bucket, media, requested] = [new FilesInMemory(), {}, {}, []];
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      provideHttpClient(),
      { provide: HttpBackend, useValue: { handle: answer } },
      { provide: DeviceFiles, useValue: device },
      { provide: Platform, useValue: { isBrowserApp: () => false, is: () => true } },
    ],
  });
  sync = TestBed.inject(SyncService);
});

test('the published folders of pages that take part are copied, and replaced whole when they are newer', async () => {
  bucket = {
    [`${FOLDER}/sports/list/en.json`]: '["old"]',
    [`${FOLDER}/sports/gone.json`]: '1',
    [`${FOLDER}/teams/en.json`]: '2',
  };
  // A page that doesn't take part is neither copied nor counted, so the run below is still
  // complete.
  const teams = page('TEAMS', undefined, { sync_settings: { is_enabled: false } });
  await run(page('SPORTS', '2026-12-01T10:00:00.000Z'), teams);
  expect(copied()).toEqual({ '/sports/list/en.json': '["old"]', '/sports/gone.json': '1' });
  expect(completed()).toBe('true');
  // The key joins the enterprise 3 and the page name; the date loses its milliseconds and zone,
  // and its "T" becomes a space.
  expect(localStorage.getItem('page_sync_last_published_date3SPORTS')).toBe('2026-12-01 10:00:00');
  expect(await sync.getMobileAssetsData(`${FOLDER}/sports/list/`, 'en.json')).toBe('["old"]');
  expect(await sync.checkMobileAssetsFileExist(`${FOLDER}/sports`, 'other.json')).toBe(false);

  // The content changes here but the first run below keeps the old date, so nothing is requested:
  // only dates decide. The later date then replaces the folder, and gone.json disappears with it.
  bucket = { [`${FOLDER}/sports/list/en.json`]: '["new"]' };
  requested = [];
  await run(page('SPORTS', '2026-12-01T10:00:00.000Z'));
  expect(requested).toEqual([]);
  await run(page('SPORTS', '2026-12-02T10:00:00.000Z'));
  expect(copied()).toEqual({ '/sports/list/en.json': '["new"]' });
});

test('pictures are fetched once and removed when their records are gone', async () => {
  const folder = `${FOLDER}/media/sports`;
  bucket = { [`${folder}/a.png`]: 'a', [`${folder}/b.png`]: 'b' };
  // lost.png is listed but not in the bucket; its 404 must not stop the other pictures or the
  // page.
  media = { [folder]: ['a.png', 'b.png', 'lost.png'] };
  await run(page('SPORTS'));
  expect(copied()).toEqual({ '/media/sports/a.png': 'picture', '/media/sports/b.png': 'picture' });
  media = { [folder]: ['b.png'] };
  requested = [];
  await run(page('SPORTS'));
  expect(copied()).toEqual({ '/media/sports/b.png': 'picture' });
  // The page has no dates, so its list is requested again, but b.png is already held and is not.
  expect(requested).toEqual([expect.stringContaining('syncedfiles')]);
});

test('a copy counts as complete only when every folder is in place; a failed download keeps the earlier one', async () => {
  const [sports, teams] = [`${FOLDER}/sports/en.json`, `${FOLDER}/teams/en.json`];
  bucket = { [sports]: 'old', [teams]: undefined };
  // TEAMS fails first, which shows that the next page is still synced and that its success doesn't
  // turn the result back to complete.
  await run(page('TEAMS', '2026-12-01'), page('SPORTS', '2026-12-01'));
  expect([completed(), copied()]).toEqual(['false', { '/sports/en.json': 'old' }]);

  bucket = { [sports]: undefined, [teams]: 'teams' };
  await run(page('TEAMS', '2026-12-01'), page('SPORTS', '2026-12-02'));
  // SPORTS fails now, but its older folder is in place, so the copy counts as complete. The stored
  // date stays at the old one, so a later run tries again.
  expect([completed(), copied()]).toEqual(['true', { '/sports/en.json': 'old', '/teams/en.json': 'teams' }]);
  expect(localStorage.getItem('page_sync_last_published_date3SPORTS')).toBe('2026-12-01 00:00:00');
});

test('a run is left out while another is under way or the pages are not known; switched off, the copy is not used', async () => {
  bucket = { [`${FOLDER}/sports/en.json`]: '1' };
  await Promise.all([run(page('SPORTS')), run(page('SPORTS'))]);
  // One request for the list and one for the file: the second call returned at once.
  expect(requested.length).toBe(2);
  await sync.setIntialFolders(DATA, 3, false, [page('SPORTS')]);
  expect([completed(), requested.length]).toEqual(['false', 2]);
  // Had the empty list been taken as a run without failures, the flag would have become 'true'.
  await run();
  expect(completed()).toBe('false');
});
