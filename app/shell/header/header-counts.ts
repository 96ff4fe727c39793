import { DestroyRef, effect, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { auditTime, fromEvent, merge, timer } from 'rxjs';
import { tripPlannerEventsEnum } from '../../../domain/constants/channels.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { CallService } from '../../core/calls/call-service.ts';
import { CallrecordService } from '../../core/calls/callrecord-service.ts';
import { ChatInbox } from '../../core/chat/chat-inbox.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { enterpriseFolder } from '../../core/configuration/published-files.ts';
import { BUILD_JSON } from '../../core/environment.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { MenuCounts } from '../../core/menu-counts.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { session } from '../../core/session/session.ts';
import { SharedService } from '../../core/shared-service.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';

/** The header's counts: unread notifications, missed calls, and the facilities of the trip. */
@Injectable()
export class HeaderCounts {
  readonly #rest = inject(AuthService);
  readonly #calls = inject(CallrecordService);
  readonly #configuration = inject(ConfigurationService);
  readonly #screen = inject(Screen);
  readonly #logger = inject(LoggerService);
  readonly #me = session.me;

  readonly notificationsUnreadCount = signal(0);
  readonly profileMissedCallsCount = signal(0);
  readonly missedCallIcon = signal(false);
  readonly TripPlannerFacilitiesCount = signal(storedObject<object[]>(storageKeysEnum.SELECTED_ASSETS)?.length ?? 0);

  constructor() {
    const trips = inject(EventBusService).subscribe<number>(tripPlannerEventsEnum.TRIP_FACILITIES_COUNT, (count) =>
      this.TripPlannerFacilitiesCount.set(Number(count) || 0),
    );
    inject(DestroyRef).onDestroy(() => trips.unsubscribe());
    const badges = inject(MenuCounts);
    effect(() => badges.setUnread('NOTIFICATIONS', this.notificationsUnreadCount()));
    effect(() => badges.setUnread('CALL_RECORD', this.profileMissedCallsCount()));
    void this.getgeneralsettingsJson();
    // Guests get neither notifications nor calls.
    if (inject(RightsService).validateAccess()) return;
    const chats = inject(ChatInbox);
    effect(() => badges.setUnread('MESSAGES', chats.total()));
    // A change of the menus may mean a new group, whose chat is then listened to.
    merge(
      timer(0),
      inject(SocketService).restored,
      inject(SocketService).subscribeEvent(`${this.#me}-menunotification`),
    )
      .pipe(auditTime(100), takeUntilDestroyed())
      .subscribe(() => void chats.refresh());
    const news = merge(
      timer(0, inject(BUILD_JSON).notification_count_interval),
      // What happened while the tab was hidden was skipped.
      fromEvent(document, 'visibilitychange'),
      inject(SharedService).changeEmittedNotification,
      inject(SocketService).subscribeEvent(`${this.#me}-menunotification`),
      inject(CallService).missedCallCount,
    );
    news.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.#screen.tabActive) return;
      void this.getNotificationsCountJSON();
      void this.getMissedCallsCount();
    });
  }

  async getNotificationsCountJSON(): Promise<void> {
    const folder = enterpriseFolder(session.selectedEnterpriseId);
    try {
      const path = `${folder}notifications/UnreadCounts.json`;
      const counts = await this.#rest.read<Record<string, number>>(path, { quiet: true });
      this.notificationsUnreadCount.set(counts[this.#me] ?? 0);
    } catch (error) {
      // Without a connection the count stays as it was.
      if (parseApiError(error).status === 404) this.notificationsUnreadCount.set(0);
      this.#logger.setLoggerError('HeaderCounts', 'getNotificationsCountJSON', error);
    }
  }

  async getMissedCallsCount(): Promise<void> {
    try {
      this.profileMissedCallsCount.set((await this.#calls.getMissedCallsCount(this.#me)).missed_calls_count);
    } catch {
      // The count stays as it was.
    }
  }

  async getgeneralsettingsJson(): Promise<void> {
    try {
      const { rows } = await this.#configuration.getgeneralsettings(session.selectedEnterpriseId);
      this.missedCallIcon.set(rows[0].configoption_json.generalConfigOptions?.['voice_calling'] === true);
    } catch (error) {
      this.#logger.setLoggerError('HeaderCounts', 'getgeneralsettingsJson', error);
    }
  }
}
