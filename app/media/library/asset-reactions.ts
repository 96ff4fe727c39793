import { inject, Injectable } from '@angular/core';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { fileNameOf, hasPreview, isOwnAsset } from '../../../domain/media/asset-rules.ts';
import type { DigitalAsset } from '../../../domain/media/digital-asset.ts';
import { LoggerService } from '../../core/logger.ts';
import { PageSharing } from '../../core/notices/page-sharing.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Refusals } from '../../core/rest/refusals.ts';
import { AccountGate } from '../../core/rights/account-gate.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { saveFile } from '../../core/save-file.ts';
import { session } from '../../core/session/session.ts';
import { assetPaths } from './asset-paths.ts';
import { DigitalAssetsService } from './digital-assets-service.ts';

const MESSAGES = 'COMMON_VALIDATION_MESSAGES';

/** The asset with its new counters; nothing when nothing was recorded. */
type Outcome = Promise<DigitalAsset | undefined>;

/** What readers do with an asset, alike on cards, in lists and on its page. */
@Injectable({ providedIn: 'root' })
export class AssetReactions {
  readonly #assets = inject(DigitalAssetsService);
  readonly #rights = inject(RightsService);
  readonly #gate = inject(AccountGate);
  readonly #sharing = inject(PageSharing);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);

  /** Guests are offered everything, and asked to sign in when they choose it. */
  offers(right: RightsField): boolean {
    return this.#rights.can('DIGITAL_ASEETS', right) || this.#rights.validateAccess();
  }

  like(asset: DigitalAsset): Outcome {
    return this.#signedIn('like', async () => {
      if (isOwnAsset(asset, session.me)) return void this.#notices.displayNotice(`${MESSAGES}.VALID_NOLIKE_POST`, 3000);
      return this.#told(this.#assets.digitalAssetAction(asset._id, asset.isLiked ? 'UNLIKE' : 'LIKE'));
    });
  }

  /** Shares the asset's page: the address of its file carries the pass of this person's session. */
  socialShare(asset: DigitalAsset): Outcome {
    return this.#signedIn('socialShare', async () => {
      const isShared = await this.#sharing.share(asset.enterprise.enterprise_id, assetPaths.mobileView(asset));
      return isShared ? this.#assets.digitalAssetAction(asset._id, 'SHARE') : undefined;
    });
  }

  downloadFile(asset: DigitalAsset): Outcome {
    const { file_path, file_name } = asset.digital_asset_details;
    return this.#signedIn('downloadCountUpdate', async () => {
      this.#notices.displaytoastMessage(`${MESSAGES}.VALID_DOWNLOAD_DIGITAL_ASSET`);
      const file = await this.#told(this.#assets.getFilepath(`${file_path}/${file_name}`));
      saveFile(file, fileNameOf(asset), 'application/octet-stream');
      return this.#assets.digitalAssetAction(asset._id, 'DOWNLOAD');
    });
  }

  /** Says so when there is none. */
  checkPreview(asset: DigitalAsset): boolean {
    if (!hasPreview(asset)) this.#notices.displayNotice(`${MESSAGES}.VALID_NO_PREVIEW_AVAILABLE`, 2000);
    return hasPreview(asset);
  }

  /** What was asked for says so when it fails; the counters beside it stay quiet. */
  async #told<Reply>(request: Promise<Reply>): Promise<Reply> {
    try {
      return await request;
    } catch (failure) {
      this.#refusals.show(failure);
      throw failure;
    }
  }

  async #signedIn(operation: string, run: () => Outcome): Outcome {
    try {
      return this.#rights.validateAccess() ? void (await this.#gate.accessDeniedPopup()) : await run();
    } catch (error) {
      this.#logger.setLoggerError('AssetReactions', operation, error);
      return undefined;
    }
  }
}
