import { computed, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import type { Promotion } from '../../../domain/events/public/promotion.ts';
import { RATED_CODE, type AverageRating } from '../../../domain/events/public/review.ts';
import {
  FALLBACK_ENTERPRISE,
  headerPictureOf,
  isAnimal,
  similarTo,
} from '../../../domain/facilities/details/asset-details.ts';
import type { FollowRecord } from '../../../domain/facilities/details/follower.ts';
import type { FacilityFeature } from '../../../domain/facilities/sites/floors-data.ts';
import { EnterpriseLook, topImageOf } from '../../core/configuration/enterprise-look.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { DeviceFacts } from '../../core/platform/device-facts.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { parseApiError, type ApiError } from '../../core/rest/api-error.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { session } from '../../core/session/session.ts';
import { MediaUrls, type MediaUrl } from '../../core/sync/media-urls.ts';
import { AssetsDetailsService } from './assets-details-service.ts';

const FIRST_PROMOTIONS = 3;

/** One facility with its promotions, rating and neighbours. These are read side by side, and fail one by one. */
@Injectable()
export class AssetState {
  readonly #service = inject(AssetsDetailsService);
  readonly #look = inject(EnterpriseLook);
  readonly #lookups = inject(RecordLookups);
  readonly #device = inject(DeviceFacts);
  readonly #media = inject(MediaUrls);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #promotions = signal<readonly Promotion[] | undefined>(undefined);
  readonly #picture = signal<MediaUrl>(undefined);
  /** Stands in for the facility's picture while there is no connection. */
  readonly #topImage = signal<MediaUrl>(undefined);
  readonly #unloadable = signal<readonly MediaUrl[]>([]);
  /** Counts the facilities shown, so that a late reply about an earlier one is dropped. */
  #visit = 0;

  readonly fleetData = signal<FacilityFeature | undefined>(undefined);
  readonly headerImage = computed(() => (this.loads(this.#picture()) ? this.#picture() : undefined));
  readonly headerIcon = computed(() =>
    [this.#topImage(), stored(keys.ENTERPRISE_WEB_LOGO)].find((url) => this.loads(url)),
  );
  readonly assetsList = signal<readonly FacilityFeature[]>([]);
  readonly rating = signal<AverageRating | undefined>(undefined);
  readonly fleetFollowStatus = signal(false);
  /** Unknown until the server has said. */
  readonly hasRated = signal<boolean | undefined>(undefined);
  readonly showsAllPromotions = signal(false);
  readonly promotionsListArray = computed(
    () => this.#promotions()?.slice(0, this.showsAllPromotions() ? undefined : FIRST_PROMOTIONS) ?? [],
  );
  readonly viewMorePromotions = computed(() => this.promotionsListArray().length < (this.#promotions()?.length ?? 0));
  /** The media wait for the promotions, whose reply shows that there is a connection. */
  readonly visuals = computed(() => (this.#promotions() && this.fleetData()?.visuals) ?? []);
  readonly enterpriseId = computed(() => {
    const shown = this.fleetData();
    const current = session.contentEnterpriseId;
    return String((shown && !isAnimal(shown) && shown.properties.enterpriseId) || (current ?? FALLBACK_ENTERPRISE));
  });
  readonly isOwnEnterprise = computed(() => Number(this.enterpriseId()) === session.enterpriseId);

  async show(shown = storedObject<FacilityFeature>(keys.FLEET_DETAILS)): Promise<void> {
    if (!shown?.properties) return;
    this.#visit++;
    LocalStorageUtils.storeValue(keys.FLEET_DETAILS, shown);
    this.fleetData.set(shown);
    this.#topImage.set(undefined);
    this.#unloadable.set([]);
    this.#promotions.set(undefined);
    this.showsAllPromotions.set(false);
    this.assetsList.set([]);
    this.rating.set(undefined);
    this.hasRated.set(undefined);
    this.fleetFollowStatus.set(false);
    await Promise.all([
      this.#getAppConfigData(shown),
      this.#getPromotionsByFleetId(shown),
      this.#getfleetsByfleetType(shown),
      this.#getAverageReviewlist().then(() => this.#getReviewlist()),
    ]);
  }

  /** False for a picture that has failed, so that the page shows its stand-in. */
  loads(picture: MediaUrl): boolean {
    return !!picture && !this.#unloadable().includes(picture);
  }
  failed(picture: MediaUrl): void {
    this.#unloadable.update((others) => [...others, picture]);
  }

  /** Follows a rating. */
  async getAvgRateEvent(): Promise<void> {
    this.hasRated.set(true);
    await this.#getAverageReviewlist();
  }

  follow(): Promise<void> {
    return this.#sendFollow('followToAssets', 'Following', {
      ...this.#lookups.getSelcetedEnterpriseObj(),
      enterprise_id: Number(this.enterpriseId()),
    });
  }
  unfollow(): Promise<void> {
    return this.#sendFollow('confirmationAlert', 'Unfollowed', {
      enterpriseId: Number(this.enterpriseId()),
      enterpriseName: this.#look.storedSettings()?.enterprise?.enterprise_name,
    });
  }

  log(operation: string, error: unknown): void {
    this.#logger.setLoggerError('AssetState', operation, error);
  }

  #sendFollow(operation: string, status: FollowRecord['status'], enterprise: object): Promise<void> {
    const [fleetId, userId] = [this.fleetData()!.facilityId, session.me];
    const sent = this.#service.followToAsset({ enterprise, fleetId, userId, status }).catch((failure: unknown) => {
      this.#refusals.show(failure);
      throw failure;
    });
    return this.#ask(operation, sent, () => {
      this.fleetFollowStatus.set(status === 'Following');
      return this.#getAverageReviewlist();
    });
  }

  async #getAppConfigData(shown: FacilityFeature): Promise<void> {
    const picture = headerPictureOf(shown);
    this.#picture.set(picture && this.#media.imageManipulation(...picture));
    if (!picture || !shown.visuals?.length) return;
    await this.#ask(
      'getAppConfigData-getMobileAssetsData',
      this.#media.getOfflineMediaFiles(...picture),
      (copy) => copy && this.#picture.set(copy),
    );
  }

  #getPromotionsByFleetId({ facilityId }: FacilityFeature): Promise<void> {
    const showTopImage = () => {
      const topImage = topImageOf(this.#look.storedSettings() ?? {});
      if (topImage) this.#topImage.set(this.#media.imageManipulation(topImage));
      return true;
    };
    return this.#ask(
      'getPromotionsByFleetId',
      this.#service.getPromotions(this.enterpriseId(), facilityId),
      (promotions) => this.#promotions.set(promotions),
      ({ status }) => status === 0 && showTopImage(),
    );
  }

  async #getfleetsByfleetType(shown: FacilityFeature): Promise<void> {
    const building = stored(keys.BUILDING_CODE) ?? stored(keys.PARENT_BUILDING_CODE);
    if (!building) return;
    await this.#ask('getfleetsByfleetType', this.#service.getAssetsListLocal(this.enterpriseId(), building), (file) => {
      this.assetsList.set(similarTo(shown, file));
      // The stored copy is as old as the tap that led here, and in the language of that time.
      const fresh = file.floorsData
        .flatMap(({ features }) => features)
        .find((one) => one.facilityId === shown.facilityId);
      if (fresh) this.fleetData.set(fresh);
    });
  }

  #getAverageReviewlist(): Promise<void> {
    const userId = String((this.isOwnEnterprise() && session.me) || '');
    const reading = this.#service.getAverageReviewlist(this.fleetData()!.facilityId, userId);
    return this.#ask('getAverageReviewlist', reading, ([average]) => {
      this.rating.set(average);
      this.fleetFollowStatus.set(!!average?.fleetFollowStatus);
    });
  }

  #getReviewlist(): Promise<void> {
    const { facilityId } = this.fleetData()!;
    const check = async () => {
      // A guest who came by a link has not passed the pages that store it.
      if (!stored(keys.DEVICE_ID)) await this.#device.getDeviceId();
      return this.#service.getReviewlist(facilityId, stored(keys.DEVICE_ID) ?? '');
    };
    return this.#ask(
      'getReviewlist',
      check(),
      () => this.hasRated.set(false),
      ({ status, error }) => {
        const isRated = status === 400 && String(error?.code ?? error?.statusCode) === RATED_CODE;
        if (isRated) this.hasRated.set(true);
        return isRated;
      },
    );
  }

  /** A failure is logged unless `handles` says that it has dealt with it. */
  async #ask<Reply>(
    operation: string,
    request: Promise<Reply>,
    take: (reply: Reply) => unknown,
    handles?: (failure: ApiError) => boolean,
  ): Promise<void> {
    const visit = this.#visit;
    try {
      const reply = await request;
      if (visit === this.#visit) await take(reply);
    } catch (error) {
      if (visit === this.#visit && !handles?.(parseApiError(error))) this.log(operation, error);
    }
  }
}
