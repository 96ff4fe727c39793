import { inject, Injectable } from '@angular/core';
import type { ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { API_END_POINT } from '../../core/environment.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { PhotoViewer } from '../../core/platform/photo-viewer.ts';
import { saveFile } from '../../core/save-file.ts';
import { mediaUrl } from '../../core/sync/media-urls.ts';
import { ImageZoom } from '../../framework/files/image-zoom.ts';
import type { Zoomed } from '../../framework/files/zoom-image-modal.component.ts';
import { ChatCache } from './chat-cache.ts';

/** Finds, enlarges and saves the files of messages. They are private, so they come from the server itself. */
@Injectable({ providedIn: 'root' })
export class MessageFiles {
  readonly #base = inject(API_END_POINT);
  readonly #cache = inject(ChatCache);
  readonly #viewer = inject(PhotoViewer);
  readonly #zoom = inject(ImageZoom);
  readonly #notices = inject(UiUtilsService);
  readonly #logger = inject(LoggerService);

  urlOf({ message_file_path, message_file_name }: ChatMessage): string | undefined {
    return message_file_path && message_file_name
      ? mediaUrl(this.#base, message_file_path, message_file_name)
      : undefined;
  }

  async download(message: ChatMessage): Promise<void> {
    try {
      saveFile(await this.#cache.getMediaFile(this.urlOf(message)!), message.file_title || message.message_file_name!);
    } catch (error) {
      this.#logger.setLoggerError('MessageFiles', 'download', error);
      this.#notices.displayWarningMessage('CHAT.FILE_UNAVAILABLE');
    }
  }

  async photoview(data: Zoomed): Promise<void> {
    if (this.#viewer.isThere) await this.#viewer.show(data.url, 'Do you want to Share');
    else await this.#zoom.open(data);
  }
}
