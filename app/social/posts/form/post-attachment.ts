/*
 * Holds the file of a post being written and decides when it may be sent. A picked file is
 * checked, put in `chosen`, and reaches `ready` by one of two ways: a picture waits for the
 * cropper's event, while a film, sound or document goes there directly, a film after its still has
 * been drawn. `kept` stands for the file already stored and is emptied as soon as another is
 * picked or the file is removed.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { ImageCroppedEvent } from 'ngx-image-cropper';
import { documentExtensionsEnum } from '../../../../domain/constants/file-types.ts';
import { mediaTypesEnum } from '../../../../domain/constants/media-types.ts';
import { LARGEST_MEDIA, type MediaKind } from '../../../../domain/media/media-kind.ts';
import type { Post, PostKind } from '../../../../domain/social/posts/post.ts';
import { SpokenNotices } from '../../../core/notices/spoken-notices.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { acceptText, isAccepted, refusalOf } from '../../../framework/controls/accepted-file.ts';
import { MEDIA_TYPES } from '../../../framework/files/media-refusal.ts';
import type { PostFiles } from '../post-service.ts';
import { filmStill } from './film-still.ts';

/**
 * The spread comes first, so this `OTHER` wins over one in MEDIA_TYPES.
 */
const TYPES = { ...MEDIA_TYPES, OTHER: documentExtensionsEnum[0 as never] as string };
const REFUSED_PICTURE_MS = 2000;

/** The one file of the post that is being written. */
@Injectable()
export class PostAttachment {
  readonly #notices = inject(UiUtilsService);
  readonly #spoken = inject(SpokenNotices);
  readonly #texts = inject(TranslateService);

  /** The post whose stored file is kept. */
  readonly kept = signal<Post | undefined>(undefined);
  /** As it was picked; a picture goes to the cropper. */
  readonly chosen = signal<{ readonly kind: MediaKind; readonly file: File } | undefined>(undefined);
  /** What will be sent, once it is ready. */
  readonly ready = signal<(PostFiles & { readonly ratio?: number }) | undefined>(undefined);
  readonly error = signal('');
  /**
   * A fresh pick outranks the stored file, and with neither the post is plain text.
   */
  readonly postType = computed(() => (this.chosen()?.kind ?? this.kept()?.post_type.lookup_name ?? 'TEXT') as PostKind);
  /**
   * Also true after a crop of the wrong size, since that empties `ready`; the form can't be saved
   * until a crop fits or the file is removed.
   */
  readonly isPending = computed(() => !!this.chosen() && !this.ready());
  /** Only the edit form refuses small pictures. */
  checksLeastSize = false;

  accepted(kind: MediaKind): string {
    return acceptText(TYPES[kind]);
  }

  /**
   * A file refused here leaves an earlier choice in place and only sets the error, except for a
   * picture, where loadImageFailed drops the earlier choice.
   */
  async fileChangeEvent(kind: MediaKind, file: File): Promise<void> {
    if (kind === 'IMAGE' && !(file.type.startsWith('image/') && isAccepted({ name: '', type: file.type }, TYPES.IMAGE)))
      return this.loadImageFailed();
    const refusal = kind === 'IMAGE' ? undefined : refusalOf(file, TYPES[kind], LARGEST_MEDIA[kind]);
    if (refusal) return this.error.set(this.#texts.instant(refusal.text, refusal.values) as string);
    this.deleteUpload();
    this.chosen.set({ kind, file });
    if (kind === 'IMAGE') return;
    const still = kind === 'VIDEO' ? await filmStill(file) : undefined;
    // Drawing the still can take seconds, in which another file may be picked or this one removed.
    // Comparing the File object keeps a late result from overwriting the newer state. Without a
    // still the spread adds nothing, and the film goes without poster and ratio.
    if (this.chosen()?.file === file) this.ready.set({ file, ...still });
  }

  imageCropped({ blob, width, height }: ImageCroppedEvent): void {
    // "cat.photo.png" becomes "cat.photo.jpg", and "cat" becomes "cat.jpg". With nothing chosen
    // the name is undefined, so a late event from the cropper is ignored.
    const name = this.chosen()?.file.name.replace(/(\.\w+)?$/, '.jpg');
    if (!blob || !name) return;
    const [least, most] = [Number(mediaTypesEnum.IMAGEMINSIZE), Number(mediaTypesEnum.IMAGEMAXSIZE)];
    // Sizes are compared in units of 1024 bytes, both limits included: a blob of 51200 bytes
    // counts as 50.
    const fits = blob.size / 1024 <= most && (!this.checksLeastSize || blob.size / 1024 >= least);
    const part = (number: number) =>
      this.#texts.instant(`COMMON_RECORD_ICON_BLOCK.ICON_SIZE_VALIDATION_PART${number}`) as string;
    this.error.set(fits ? '' : `${part(1)} ${least} & ${most} ${part(2)}`);
    this.ready.set(fits ? { file: new File([blob], name, { type: blob.type }), ratio: width / height } : undefined);
  }

  loadImageFailed(): void {
    // Without a new choice nothing is cleared, so a stored file in `kept` survives a refused pick.
    if (this.chosen()) this.deleteUpload();
    this.#notices.displayNotice('COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME', REFUSED_PICTURE_MS);
  }

  remove(): void {
    this.deleteUpload();
    this.#spoken.say('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_REMOVE');
  }

  deleteUpload(): void {
    this.kept.set(undefined);
    this.chosen.set(undefined);
    this.ready.set(undefined);
    this.error.set('');
  }
}
