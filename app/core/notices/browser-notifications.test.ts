import { TestBed } from '@angular/core/testing';
import { afterEach, expect, test, vi } from 'vitest';
import { BrowserNotifications } from './browser-notifications.ts';
import { InAppNotices } from './in-app-notices.ts';

afterEach(() => vi.unstubAllGlobals());

test.for([
  ['granted', true, ['News: Training moved']],
  ['granted', false, []],
  ['denied', true, []],
] as const)('with permission %s and the app hidden (%s), the browser tells %j', async ([answer, hidden, expected]) => {
  const told: string[] = [];
  class Notification {
    static permission = 'default';
    static requestPermission = async () => (Notification.permission = answer);
    constructor(title: string, { body }: { body: string }) {
      told.push(`${title}: ${body}`);
    }
  }
  vi.stubGlobal('Notification', Notification);
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  const notifications = TestBed.inject(BrowserNotifications);
  notifications.getnotifications();
  notifications.getnotifications();
  TestBed.inject(InAppNotices).announce({ title: 'News', messagesData: { message: '<b>Training</b> moved' } });
  await vi.waitFor(() => expect(Notification.permission).toBe(answer));
  await Promise.resolve();
  expect(told).toEqual(expected);
});
