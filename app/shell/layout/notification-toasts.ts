import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { shownNameOf } from '../../../domain/notifications/notification-targets.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { InAppNotices } from '../../core/notices/in-app-notices.ts';
import { NotificationService } from '../../notifications/index.ts';
import type { ToastNotification } from './notification-toast.component.ts';

/** The notification itself stays in the list, so its toast needs no closing. */
const SECONDS = 6;

/** Announces each notification that arrives as a toast, for as long as the calling component lives. */
export function announceNotifications(): void {
  const notices = inject(InAppNotices);
  const notifications = inject(NotificationService);
  notifications
    .changes()
    .pipe(takeUntilDestroyed())
    .subscribe((arrived) => {
      if (!arrived) return;
      const target = notifications.callOf(arrived) ?? notifications.targetOf(arrived);
      notices.announce({
        title: shownNameOf(arrived),
        messagesData: { message: escapeMarkup(notifications.messageOf(arrived)) },
        seconds: SECONDS,
        open: () => void notifications.getRedirectNotification(arrived, target),
      } satisfies ToastNotification);
    });
}
