/*
 * Runs a table of devices and storage states through two ways of finding a picture's address, the
 * pipe and `checkLocalMobileDataImages`. Each case fills local storage and stubs the platform and
 * the sync service before either is created, then compares both addresses. The two agree on when
 * the device's copy may be used, but only the second asks whether the file is there.
 */
import { TestBed } from '@angular/core/testing';
import { DomSanitizer } from '@angular/platform-browser';
import { SecurityContext } from '@angular/core';
import { beforeEach, expect, test } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { Platform } from '../platform/platform.ts';
import { ImageTransformPipe } from './image-transform.pipe.ts';
import { MediaUrls, type MediaUrl } from './media-urls.ts';
import { SyncService } from './sync-service.ts';

type Device = 'desktop' | 'browser on a phone' | 'android' | 'ios';
/**
 * Omitted fields take the defaults in the test's parameters: a desktop, an unsynced page, a
 * completed sync, the name 'a.png' and a file that the device holds.
 */
interface Case {
  readonly on?: Device;
  readonly synced?: boolean;
  readonly completed?: string;
  readonly name?: string;
  readonly held?: boolean;
  readonly pipe: string;
  readonly checked?: string;
}

const LOCAL = 'app://localhost/_file_/data/halls/a.png';
const BUCKET = 'http://bucket/halls/a.png';

/**
 * An empty name addresses the folder itself and leads to the bucket even where the copy is usable.
 */
const CASES: readonly Case[] = [
  { pipe: '/halls/a.png', checked: BUCKET },
  { name: '', pipe: '/halls', checked: 'http://bucket/halls' },
  { synced: true, pipe: '/halls/a.png', checked: BUCKET },
  { on: 'browser on a phone', synced: true, pipe: '/halls/a.png', checked: BUCKET },
  { on: 'android', pipe: '/halls/a.png', checked: BUCKET },
  { on: 'android', synced: true, completed: 'false', pipe: '/halls/a.png', checked: BUCKET },
  { on: 'android', synced: true, pipe: LOCAL, checked: LOCAL },
  { on: 'ios', synced: true, pipe: LOCAL, checked: LOCAL },
  { on: 'android', synced: true, name: '', pipe: '/halls', checked: 'http://bucket/halls' },
  { on: 'android', synced: true, held: false, pipe: LOCAL, checked: BUCKET },
];

beforeEach(() => localStorage.clear());

test.for(CASES)(
  'a picture on %o',
  async ({ on = 'desktop', synced = false, completed = 'true', name = 'a.png', held = true, pipe, checked }) => {
    localStorage.setItem(storageKeysEnum.S3BUCKET_URL, '/');
    localStorage.setItem(storageKeysEnum.S3_URL, 'http://bucket/');
    localStorage.setItem(storageKeysEnum.SYNC_COMPLETED, completed);
    localStorage.setItem(storageKeysEnum.FILE_DIRECTORY_PATH, '/data/');
    const platform = {
      // A browser on a phone is handheld and yet a browser app, so it must not get the copy.
      isBrowserApp: () => on === 'desktop' || on === 'browser on a phone',
      isHandheld: () => on !== 'desktop',
      is: (kind: string) => kind === on,
      fileUrl: (path: string) => `app://localhost/_file_${path}`,
    };
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        { provide: Platform, useValue: platform },
        { provide: SyncService, useValue: { fileDirectory: '/data/', checkMobileAssetsFileExist: async () => held } },
      ],
    });
    const sanitizer = TestBed.inject(DomSanitizer);
    // The web view of iOS shows the address only when it is marked as trusted.
    const shown = (url: MediaUrl) =>
      typeof url === 'string' && on === 'ios'
        ? 'unmarked'
        : sanitizer.sanitize(SecurityContext.URL, url!)?.replace(/^unsafe:/, '');
    // The pipe injects and reads its base in field initializers, so it needs an injection context
    // and storage that is already filled.
    const transform = TestBed.runInInjectionContext(() => new ImageTransformPipe());
    expect(shown(transform.transform('halls', name, synced))).toBe(pipe);
    expect(shown(await TestBed.inject(MediaUrls).checkLocalMobileDataImages('halls', name, synced))).toBe(checked);
  },
);
