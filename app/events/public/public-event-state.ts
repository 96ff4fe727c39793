/*
 * Loads one public event and holds all that its page shows as signals. The event is found in the
 * enterprise's published list, and the rest of that list supplies the similar events. Promotions,
 * ratings and the banner are read only after the event is set, while the contact, configuration
 * and cache settings start before it and are not waited for. Most reads log their own failure and
 * leave their signal as it was, so a part can be absent while the page stands. An expired token
 * found along the way is renewed for later requests.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { showDate } from '../../../domain/dates/date-text.ts';
import { DAY_PATTERN, startsIn, type WindowMode } from '../../../domain/events/public/event-window.ts';
import type { Promotion } from '../../../domain/events/public/promotion.ts';
import {
  countryCodeOf,
  headerImageOf,
  type EnterprisePhone,
  type PromotionsRead,
  type PublicEvent,
} from '../../../domain/events/public/public-event.ts';
import { REVIEW_CODES, type AverageRating } from '../../../domain/events/public/review.ts';
import { EnterpriseLook } from '../../core/configuration/enterprise-look.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { DeviceFacts } from '../../core/platform/device-facts.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { ApiError, parseApiError } from '../../core/rest/api-error.ts';
import { SessionService } from '../../core/session/session-service.ts';
import { session } from '../../core/session/session.ts';
import { PageCacheSettings } from '../../core/sync/page-cache-settings.ts';
import type { ListRow, SponsoredRowEntry } from '../../framework/table/list-row.ts';
import { SponsoredRows } from '../../framework/table/sponsored-rows.ts';
import { publicContext, PublicEventService } from './public-event-service.ts';
import { PublicEventTexts, type ShownEvent } from './public-event-texts.ts';

const FIRST_PROMOTIONS = 3;

const text = (key: 'ADV_LENGTH' | 'DEVICE_ID' | 'SELECT_DATE') => stored(storageKeysEnum[key]) ?? '';

/**
 * Only a 400 answer yields a code, taken from `code` first and from `statusCode` when that is null
 * or undefined. The comparisons with REVIEW_CODES therefore never match a failure with another
 * status.
 */
function codeOf(failure: unknown): string {
  const { status, error } = parseApiError(failure);
  return status === 400 ? String(error?.code ?? error?.statusCode ?? '') : '';
}

/** One public event with its ratings, promotions and contact. These are read side by side, and fail one by one. */
@Injectable()
export class PublicEventState {
  readonly #service = inject(PublicEventService);
  readonly #texts = inject(PublicEventTexts);
  readonly #look = inject(EnterpriseLook);
  readonly #lookups = inject(RecordLookups);
  readonly #session = inject(SessionService);
  readonly #device = inject(DeviceFacts);
  readonly #cache = inject(PageCacheSettings);
  readonly #banners = inject(SponsoredRows);
  readonly #logger = inject(LoggerService);
  /**
   * Read once, when the state is created. A later change of the selected enterprise does not reach
   * this instance.
   */
  readonly #enterpriseId = publicContext().enterpriseId;
  readonly #userId = String(session.userId || '');
  readonly #promotions = signal<readonly Promotion[]>([]);
  /**
   * Kept apart from the list, because an empty list alone cannot tell a read that is still pending
   * from one that found nothing, failed or had no connection. The header image depends on the
   * difference.
   */
  readonly #promotionsRead = signal<PromotionsRead>('pending');
  readonly #phone = signal<EnterprisePhone | undefined>(undefined);

  readonly event = signal<ShownEvent | undefined>(undefined);
  readonly failure = signal<Error | undefined>(undefined);
  readonly similar = signal<readonly ShownEvent[]>([]);
  readonly config = signal<Awaited<ReturnType<EnterpriseLook['getEnterpriseConfigData']>> | undefined>(undefined);
  readonly rating = signal<AverageRating | undefined>(undefined);
  readonly hasRated = signal(false);
  readonly deviceId = signal(text('DEVICE_ID'));
  readonly showsAllPromotions = signal(false);
  /**
   * An end of `undefined` makes slice return the whole list. With five promotions the page first
   * gets three, and the computed below is true because 3 < 5; once all are shown it compares 5
   * with 5 and turns false.
   */
  readonly promotions = computed(() =>
    this.#promotions().slice(0, this.showsAllPromotions() ? undefined : FIRST_PROMOTIONS),
  );
  readonly viewMorePromotions = computed(() => this.promotions().length < this.#promotions().length);
  readonly countrycode = computed(() => countryCodeOf(this.#phone()));
  /** Pictures may come from the device's copy. */
  readonly publishEnabled = signal(false);
  readonly banner = signal<SponsoredRowEntry | undefined>(undefined);
  readonly headerImage = computed(() => {
    const event = this.event();
    const path =
      event && headerImageOf(event, this.#promotionsRead(), this.#device.isOnPlatform(), this.config()?.topImage);
    // The first group is greedy, so the split falls at the last slash: 'a/b/c.png' gives folder
    // 'a/b' and file 'c.png'. A path without a slash, or no path, matches nothing and leaves both
    // undefined.
    const [, folder, file] = /^(.*)\/([^/]+)$/.exec(path ?? '') ?? [];
    return folder && { folder, file };
  });

  /**
   * The order matters: the event must be set before the three reads at the end, because the
   * promotions take their fleet id from it. When the list cannot be read or lacks the id,
   * `failure` is set and those reads are never started.
   */
  async load(id: number): Promise<void> {
    this.failure.set(undefined);
    // Not awaited, so a slow configuration does not hold up the event. The method catches its own
    // failures, which is why no catch is needed here, unlike on the next line.
    void this.#getAppConfigData();
    this.#getsyncSettings().catch((error: unknown) => this.#log('getsyncSettings', error));
    try {
      const events = await this.#service.getEventData(this.#enterpriseId);
      const found = events.find(({ _id }) => _id === id);
      if (!found) return this.failure.set(new ApiError({ status: 404 }));
      this.event.set(this.#texts.shown(found));
      // `found` is an element of this same array, so comparing by identity leaves out exactly that
      // entry.
      this.#getEventList(events.filter((one) => one !== found));
    } catch (error) {
      this.#log('getpubliceventslocal', error);
      return this.failure.set(parseApiError(error));
    }
    await Promise.all([this.getPromotionsByFleetId(), this.#getAverageReviewlist(id), this.#showBanner(id)]);
  }

  async getPromotionsByFleetId(): Promise<void> {
    try {
      this.#promotions.set(await this.#service.getPromotions(this.#enterpriseId, this.event()!.fleetId));
      this.#promotionsRead.set('read');
    } catch (error) {
      // Status 0 stands for a request that got no answer. The contact and configuration are then
      // read once more, as the header image also draws on the configuration.
      const isOffline = parseApiError(error).status === 0;
      this.#promotionsRead.set(isOffline ? 'offline' : 'failed');
      if (isOffline) await this.#getAppConfigData();
    }
  }

  /** Follows a rating. */
  async getAvgRateEvent(): Promise<void> {
    // Set before the average is read, so the page knows of the rating even if that read fails.
    this.hasRated.set(true);
    await this.#readAverage(this.event()!._id, this.#userId);
  }

  /** Dials the enterprise's number, whichever number the page shows. */
  callResource(): void {
    const [phone, code, { user }] = [this.#phone(), this.countrycode(), session];
    if (!phone) return this.#log('callResource', 'The enterprise has no phone number');
    // The call record is sent without waiting, so dialling does not depend on it. A code such as
    // '%2B1' is recorded as '+1', while the tel link below keeps the encoded form.
    this.#lookups
      .createCalldata({
        enterprise: { enterpriseId: this.#enterpriseId, enterpriseName: this.config()?.enterprise_name },
        callFrom: {
          userId: this.#userId,
          userAccount: user?.user_account ?? '',
          userName: `${user?.f_name ?? ''} ${user?.l_name ?? ''}`,
          mobileNumberCountrycode: code.replace('%2B', '+'),
          mobileNumber: user?.mobile_number ?? '',
        },
        deviceId: this.deviceId(),
      })
      .catch((error: unknown) => this.#renewIfExpired(error));
    try {
      window.open(`tel:${code}-${phone.workNumber}`, '_system');
    } catch (error) {
      this.#log('callResource', error);
    }
  }

  #getEventList(others: readonly PublicEvent[]): void {
    const mode = text('SELECT_DATE') as WindowMode | '';
    // The person's own offset goes along with today's date, so that an event near midnight is
    // judged by the day it falls on in their zone. First and last day are both today.
    const [today, offset] = [showDate(new Date(), DAY_PATTERN), this.#texts.offset()];
    const kept = others.filter(
      (one) => mode && startsIn({ mode, first: today, last: today }, one.start_datetime, offset),
    );
    this.similar.set(kept.map((one) => this.#texts.shown(one)));
  }

  async #getsyncSettings(): Promise<void> {
    this.publishEnabled.set(!!(await this.#cache.getCacheSettings('EVENTS')).publishEnabled);
  }

  async #showBanner(id: number): Promise<void> {
    await this.#banners.load('PUBLIC_EVENTS', false);
    // Read after the banners have loaded. A stored value that is not a number becomes NaN, and NaN
    // > 0 is false, so no banner is placed.
    const advData = Number(text('ADV_LENGTH')) > 0;
    // A throwaway row for this one event. Once `place` reports success, the entry is taken from
    // the row's `ads`.
    const row: ListRow = { _id: id };
    if (advData && this.#banners.place([row], [1], 1)) this.banner.set(row.ads);
  }

  async #getAppConfigData(): Promise<void> {
    const readPhone = async () =>
      this.#phone.set((await this.#service.getEnterpriseContact(this.#enterpriseId)).enterprisecontactDetails);
    const readConfig = async () => {
      const config = await this.#look.getEnterpriseConfigData(this.#enterpriseId);
      this.config.set(config);
      LocalStorageUtils.storeValue(storageKeysEnum.LOCATION_PATH, config.mapSettings.currentLocationSensors);
      LocalStorageUtils.storeValue(storageKeysEnum.CLUSTER_LEVEL_ZOOM, config.mapSettings.clusterLevelZoom);
    };
    // The two reads run side by side and each sets its own signal, so one can succeed while the
    // other fails. If both fail, only the first failure is logged.
    await Promise.all([readPhone(), readConfig()]).catch((error: unknown) =>
      this.#log('getEnterpriseConfigData', error),
    );
  }

  async #getAverageReviewlist(id: number): Promise<void> {
    // The user id is sent only when the event's enterprise is the one the person's session belongs
    // to. The stored id is text, hence the conversion before the strict comparison.
    await this.#readAverage(id, Number(this.#enterpriseId) === session.enterpriseId ? this.#userId : '');
    try {
      // A guest who came by a link has not passed the pages that store it.
      if (!this.deviceId()) await this.#device.getDeviceId();
      this.deviceId.set(text('DEVICE_ID'));
      // The answer's content is not used: success itself means rated. The device id has to be
      // settled first, because the request is made with it.
      await this.#service.getReviewlist(id, this.deviceId());
      this.hasRated.set(true);
    } catch (error) {
      // Only this code proves that no rating exists. After any other failure `hasRated` keeps its
      // value, so a rating just given is not forgotten over a lost connection.
      if (codeOf(error) === REVIEW_CODES.NOT_RATED) this.hasRated.set(false);
      await this.#renewIfExpired(error);
    }
  }

  async #readAverage(id: number, userId: string): Promise<void> {
    try {
      // An empty answer sets the rating to undefined. A failed read is logged and keeps the rating
      // shown before, so callers can await this without a catch.
      this.rating.set((await this.#service.getAverageReviewlist(id, userId))[0]);
    } catch (error) {
      this.#log('getAverageReviewlist', error);
    }
  }

  /** The failed request is not repeated. */
  async #renewIfExpired(failure: unknown): Promise<void> {
    if (codeOf(failure) !== REVIEW_CODES.TOKEN_EXPIRED) return;
    try {
      // firstValueFrom rejects if the stream ends without a value; that lands in the catch below
      // like a failed request, and the session is left as it was.
      const { result } = await firstValueFrom(this.#lookups.updateToken(session.token ?? ''));
      this.#session.renew(result);
    } catch (error) {
      this.#log('updateToken', error);
    }
  }

  #log(operation: string, error: unknown): void {
    this.#logger.setLoggerError('PublicEventState', operation, error);
  }
}
