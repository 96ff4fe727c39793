import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LoggerService } from '../logger.ts';
import { UiUtilsService } from '../notices/ui-utils.ts';
import { ApiError } from '../rest/api-error.ts';
import { Refusals } from '../rest/refusals.ts';
import { SharedService } from '../shared-service.ts';
import { writeParts } from './device-files.ts';
import { Platform } from './platform.ts';
import { ShareSheet } from './share-sheet.ts';

/** Files have names of up to 255 bytes. The end says what kind of file it is. */
const LONGEST_NAME = 80;

/** Puts a file where Android's own app for files shows it, beside an earlier one of that name. */
async function writeDocument(data: Blob, name: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem');
  const directory = Directory.Documents;
  // Android doesn't list what an earlier installation has written, but says that it is there.
  const isTaken = (path: string) =>
    Filesystem.stat({ directory, path }).then(
      () => true,
      () => false,
    );
  let path = name;
  for (let copy = 1; await isTaken(path); copy++) path = name.replace(/(\.\w+)?$/, ` (${copy})$1`);
  await writeParts(data, { directory, path, recursive: true });
  return path;
}

/**
 * Web views download nothing, so the installed app takes such links over. The share sheet of iOS can keep a file.
 * Android's can't, but from version 11 on, apps may write documents.
 */
@Injectable({ providedIn: 'root' })
export class KeptDownloads {
  readonly #platform = inject(Platform);
  readonly #sheet = inject(ShareSheet);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  readonly #notifier = inject(SharedService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  /** Files are written one after the other: those of two taps on a link have one name, and their parts would mix. */
  #last = Promise.resolve();

  constructor() {
    const take = (event: Event) => {
      const link = (event.target as Element).closest?.<HTMLAnchorElement>('a[download]');
      if (!link) return;
      event.preventDefault();
      void this.#keep(link);
    };
    document.addEventListener('click', take, true);
  }

  async #keep({ href, download }: HTMLAnchorElement): Promise<void> {
    this.#notifier.emitChangeLoadersV2(true);
    try {
      const reply = await fetch(href).catch(() => Response.error());
      if (!reply.ok) throw new ApiError({ status: reply.status });
      const data = await reply.blob();
      const name = download.replace(/[\\/:*?"<>|]/g, ' ').slice(-LONGEST_NAME);
      await (this.#last = this.#last.catch(() => undefined).then(() => this.#write(data, name)));
    } catch (error) {
      this.#logger.setLoggerError('KeptDownloads', 'keep', error);
      this.#refusals.show(error);
    } finally {
      this.#notifier.emitChangeLoadersV2(false);
    }
  }

  async #write(data: Blob, name: string): Promise<void> {
    const kept = this.#platform.is('android') && (await writeDocument(data, name).catch(() => undefined));
    // An import has just told how many rows were refused.
    if (kept) void this.#notices.displayNextMessage(this.#texts.instant('APP.DOWNLOADED', { name: kept }) as string);
    else await this.#sheet.shareData(data, name);
  }
}
