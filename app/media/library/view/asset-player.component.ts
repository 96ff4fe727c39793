import { Component, computed, effect, inject, input, linkedSignal, resource } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { TranslatePipe } from '@ngx-translate/core';
import { assetTypeOf, youTubeIdOf, type Playback } from '../../../../domain/media/asset-rules.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { LoggerService } from '../../../core/logger.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { ImageZoom } from '../../../framework/files/image-zoom.ts';
import { DigitalAssetsService } from '../digital-assets-service.ts';

const REACH_MS = 8000;

/** Shows or plays an asset, from the library's own files or from where it is. */
@Component({
  selector: 'app-asset-player',
  imports: [TranslatePipe],
  templateUrl: './asset-player.component.html',
  styleUrl: './asset-player.component.scss',
})
export class AssetPlayerComponent {
  readonly asset = input.required<DigitalAsset>();
  readonly playback = input.required<Playback>();
  readonly autoPlay = input(false);

  readonly #urls = inject(MediaUrls);
  readonly #sanitizer = inject(DomSanitizer);
  readonly #assets = inject(DigitalAssetsService);
  readonly #logger = inject(LoggerService);

  protected readonly zoom = inject(ImageZoom);
  protected readonly type = computed(() => assetTypeOf(this.asset()));
  protected readonly source = computed(() => {
    const { file, external } = this.playback();
    return external ?? (file && this.#urls.imageManipulation(file));
  });
  protected readonly poster = computed(() => {
    const path = this.asset().digital_asset_details.thumbnail_file_name;
    return path ? this.#urls.imageManipulation(path) : null;
  });
  protected readonly hasFailed = linkedSignal({ source: this.source, computation: () => false });
  protected readonly mediaData = linkedSignal({ source: this.source, computation: () => '' });
  readonly #limit = computed(() => this.playback().seconds);
  protected readonly previewEnded = linkedSignal({ source: this.#limit, computation: () => false });

  readonly #embedded = computed(() => {
    const id = this.type() !== 'IMAGE' && youTubeIdOf(this.playback().external ?? '');
    const end = this.#limit() ? `&end=${this.#limit()}` : '';
    return id ? `https://www.youtube-nocookie.com/embed/${id}?autoplay=${Number(this.autoPlay())}${end}` : undefined;
  });
  /** Only the checked id of the video goes into the address. */
  protected readonly youTubePlayer = computed(() => {
    const address = this.#embedded();
    return address && this.#sanitizer.bypassSecurityTrustResourceUrl(address);
  });
  /** A frame reports no failure, so its host is probed. */
  protected readonly reach = resource({
    params: this.#embedded,
    loader: async ({ params }) => {
      // It shows nothing in pages without a web address, such as the iOS app's. The link still leads there.
      if (!location.protocol.startsWith('http')) throw new Error('Not shown on this platform');
      await fetch(params, { method: 'HEAD', mode: 'no-cors', signal: AbortSignal.timeout(REACH_MS) });
      return true;
    },
  });

  constructor() {
    effect((onCleanup) => {
      const url = this.mediaData();
      onCleanup(() => url && URL.revokeObjectURL(url));
    });
  }

  protected stopAtLimit(video: HTMLVideoElement): void {
    const limit = this.#limit() ?? Infinity;
    this.previewEnded.set(video.currentTime >= limit);
    if (!this.previewEnded()) return;
    video.pause();
    if (video.currentTime > limit) video.currentTime = limit;
  }

  /** Pictures that have been seen stay available without a connection. */
  protected keepPicture(): void {
    const { file } = this.playback();
    if (file)
      this.#assets
        .downloadMediaFile(file)
        .catch((error: unknown) => this.#logger.setLoggerError('AssetPlayerComponent', 'getMediaFile', error));
  }

  protected useKeptPicture(): void {
    const kept = !this.mediaData() && this.#assets.getMediaFile(this.playback().file ?? '');
    if (kept instanceof Blob) this.mediaData.set(URL.createObjectURL(kept));
    else this.hasFailed.set(true);
  }
}
