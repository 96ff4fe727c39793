/*
 * Checks when changesOf() tells an open page to read again. The socket service is replaced by two
 * subjects that the test fires by hand, so no connection is needed.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import { AuthService } from '../core/rest/auth-service.ts';
import { SocketService } from '../core/sockets/socket-service.ts';
import { NotificationService } from './notification-service.ts';

test('open pages read again for news of their record, and when the person may open less or more', () => {
  const [events, accessChanged] = [new Subject<object>(), new Subject<void>()];
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AuthService, useValue: {} },
      { provide: SocketService, useValue: { subscribeEvent: () => events, accessChanged } },
    ],
  });
  // Subjects deliver synchronously, so the calls can be counted right after each event without
  // waiting.
  const reads = vi.fn();
  TestBed.inject(NotificationService)
    .changesOf('GROUP', () => 4)
    .subscribe(reads);
  const arrives = (page_name: string, object_id: number) =>
    events.next({ msg: { notification: { object: { object_type: { page_name }, object_id } } } });
  // Each of these two matches in one respect only, the page or the id, and must be ignored.
  arrives('GROUP', 5);
  arrives('EVENTS', 4);
  expect(reads).not.toHaveBeenCalled();
  arrives('GROUP', 4);
  accessChanged.next();
  // One read for the matching record and one for the changed access, which counts whatever the
  // record.
  expect(reads).toHaveBeenCalledTimes(2);
});
