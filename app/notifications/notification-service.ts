import { inject, Injectable } from '@angular/core';
import { type Params, Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { filter, map, merge, type Observable } from 'rxjs';
import { textIn } from '../../domain/admin/config/languages.ts';
import type { PageKind } from '../../domain/constants/pages.ts';
import { linkInto } from '../../domain/notifications/enterprise-links.ts';
import { callRoomIn, targetOf } from '../../domain/notifications/notification-targets.ts';
import {
  mayHoldMarkup,
  menuRoomOf,
  notification,
  type MenuSignal,
  type Notification,
} from '../../domain/notifications/notification.ts';
import { LoggerService } from '../core/logger.ts';
import { Refusals } from '../core/rest/refusals.ts';
import { MenuNavigation } from '../core/navigation/menu-navigation.ts';
import { AuthService } from '../core/rest/auth-service.ts';
import { Collections } from '../core/rest/collections.ts';
import { session } from '../core/session/session.ts';
import { SharedService } from '../core/shared-service.ts';
import { SocketService } from '../core/sockets/socket-service.ts';
import { TextForms } from '../core/texts/text-forms.ts';

/** What the notifications' pages and the toasts both do with a notification. */
@Injectable({ providedIn: 'root' })
export class NotificationService {
  readonly #notifications = inject(Collections).of(notification);
  readonly #rest = inject(AuthService);
  readonly #sockets = inject(SocketService);
  readonly #notifier = inject(SharedService);
  readonly #router = inject(Router);
  readonly #menus = inject(MenuNavigation);
  readonly #texts = inject(TranslateService);
  readonly #forms = inject(TextForms);
  readonly #logger = inject(LoggerService);
  readonly #refusals = inject(Refusals);

  /** Emits whenever the person's notifications change, on any device; with the one that has arrived, if that is why. */
  changes(): Observable<Notification | undefined> {
    return this.#sockets.subscribeEvent<MenuSignal>(menuRoomOf(session.me)).pipe(map(({ msg }) => msg.notification));
  }

  /**
   * Emits when the person is told of a record of this page, when something that they were told is over, and when they may open
   * less than before, or more.
   */
  changesOf(page: PageKind, id?: () => number | undefined): Observable<unknown> {
    const isAbout = ({ object }: Notification) =>
      object.object_type.page_name === page && (!id || object.object_id === id());
    const told = this.changes().pipe(filter((arrived) => !arrived || isAbout(arrived)));
    return merge(told, this.#sockets.accessChanged);
  }

  /** In the person's language and without markup. */
  messageOf(record: Notification): string {
    const message = textIn(record, 'notification_message', this.#texts.getCurrentLang() ?? '');
    return mayHoldMarkup(record) ? this.#forms.strip(message) : message;
  }

  /** Nothing when this app has no page for the record. */
  targetOf(record: Notification): string | undefined {
    const target = targetOf(record);
    return target && this.#menus.leads(target.split('?')[0]!) ? target : undefined;
  }

  callOf(record: Notification): string | undefined {
    const room = callRoomIn(record);
    return room && `/call/${encodeURIComponent(room)}`;
  }

  async getStatusUpdate({ _id, notification_members }: Notification, is_read: boolean): Promise<void> {
    await this.#notifications.run('read', { is_read, notification_members }, _id);
    this.#notifier.emitChangeNotifications('');
  }

  /** Marks it read and then opens what it is about. Stays on the page when that fails. */
  async getRedirectNotification(
    record: Notification,
    target = this.targetOf(record),
    query: Params = {},
  ): Promise<void> {
    try {
      await this.getStatusUpdate(record, true);
      if (!target) return;
      const { enterprise_id } = record.enterprise;
      // Who administers several enterprises is told of all of them. A call takes place in none.
      const isElsewhere = !this.callOf(record) && enterprise_id !== session.selectedEnterpriseId;
      const url = this.#router.parseUrl(isElsewhere ? linkInto(enterprise_id, target) : target);
      url.queryParams = { ...query, ...url.queryParams };
      // It tells of something that an earlier reply doesn't hold yet.
      this.#rest.outdateReplies();
      await this.#router.navigateByUrl(url);
    } catch (error) {
      this.#logger.setLoggerError('NotificationService', 'getRedirectNotification', error);
      this.#refusals.show(error);
    }
  }
}
