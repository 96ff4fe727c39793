/*
 * Takes a text and at most one cropped picture, checks them and hands them to the parent's `send`,
 * which tells whether the box may be emptied. A picked file goes into `chosen` and the cropper's
 * result into `imgFile`; between the two the box is busy. The text lives in the textarea and not
 * in a signal, so it can be reached only after the first render. Text that is unsent when the box
 * is destroyed goes to CommentThread, from which a later box takes it back.
 */
import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { ImageCropperComponent, type ImageCroppedEvent, type LoadedImage } from 'ngx-image-cropper';
import { imageExtensionsEnum } from '../../../../domain/constants/file-types.ts';
import { mediaTypesEnum } from '../../../../domain/constants/media-types.ts';
import { faultOf, sizeFigure, withoutTags } from '../../../../domain/social/posts/comments/comment-rules.ts';
import { TOO_LONG } from '../../../../domain/records/rules.ts';
import { LONGEST_COMMENT } from '../../../../domain/social/posts/comments/comment.ts';
import { LoggerService } from '../../../core/logger.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { acceptText } from '../../../framework/controls/accepted-file.ts';
import { type Box, type BoxPlace, CommentThread, type InterruptedComment, type Written } from './comment-thread.ts';

const LEAST_WIDTH = 128;

/** The box for a new comment, a reply or an edit: a text and one cropped picture. */
@Component({
  selector: 'app-comment-composer',
  imports: [CdkTextareaAutosize, ImageCropperComponent, MatButtonModule, TranslatePipe],
  templateUrl: './comment-composer.component.html',
  styleUrl: './comment-composer.component.scss',
})
export class CommentComposerComponent {
  readonly #forms = inject(TextForms);
  readonly #texts = inject(TranslateService);
  readonly #notices = inject(UiUtilsService);
  readonly #refusals = inject(Refusals);
  readonly #logger = inject(LoggerService);
  readonly #thread = inject(CommentThread);
  protected readonly isOver = this.#thread.isOver;

  /** A finished text: the placeholder, and the field's name. */
  readonly label = input.required<string>();
  /** The box is emptied when this gives true. */
  readonly send = input.required<(written: Written) => boolean | Promise<boolean>>();
  /** Makes it an edit box, which starts with this text and picture. */
  readonly edited = input<{ text: string; image?: string }>();
  readonly replies = input(false, { transform: booleanAttribute });
  readonly cancelled = output<void>();

  private readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('field');
  private readonly autosize = viewChild.required(CdkTextareaAutosize);
  readonly #types = this.#forms.getExtension(imageExtensionsEnum);
  /**
   * Sent along with an edit, because an empty `image` is also what an edit sends when it leaves
   * the old picture alone.
   */
  readonly #dropsImage = signal(false);

  protected readonly accepted = acceptText(this.#types);
  protected readonly chosen = signal<File | undefined>(undefined);
  protected readonly imgFile = signal<Blob | undefined>(undefined);
  protected readonly leastWidth = signal(LEAST_WIDTH);
  protected readonly error = signal('');
  protected readonly isSending = signal(false);
  protected readonly figure = computed(() => (this.imgFile() ? sizeFigure(this.imgFile()!.size) : ''));
  protected readonly keptImage = computed(() => (this.#dropsImage() ? undefined : this.edited()?.image));
  /**
   * A file that is chosen but not cropped yet counts as busy; otherwise a quick submit would go
   * out without the picture.
   */
  protected readonly isBusy = computed(() => this.isSending() || (!!this.chosen() && !this.imgFile()));

  constructor() {
    const injector = inject(Injector);
    inject(UnsavedInput).watch(() => !this.isSending() && this.#isChanged());
    const interrupted = inject(InterruptedInput);
    interrupted.watch(() => (this.#isTyped() ? [this.#inputKey(), this.#thread.interrupt(this.#text())] : undefined));
    // Remembered from the first render: the place of an edit box depends on the comment being
    // edited, and that can have changed by the time the box is destroyed.
    let place: BoxPlace | undefined;
    inject(DestroyRef).onDestroy(() => {
      if (place && this.#isTyped() && this.#text().trim()) this.#thread.leave(place, this.#text());
    });
    // Only the box for new comments takes leftover text. It waits for a render because the
    // required view children can't be read before the first one, and passes the injector because
    // an effect's callback is no injection context.
    effect(() => {
      const text = this.#thread.leftOver();
      if (text && this.#box() === 'comment') afterNextRender(() => this.#takeOver(text), { injector });
    });
    // Interrupted input comes before a draft, and a draft before the text being edited. The draft
    // is taken out of the thread even when interrupted input wins. A box that finds nothing is
    // left without focus.
    afterNextRender(() => {
      place = this.#thread.placeOf(this.#box());
      const draft = this.#thread.takeDraft(place);
      const found = interrupted.find<InterruptedComment>(this.#inputKey()) ?? (draft ? { text: draft } : this.edited());
      if (!found) return;
      interrupted.forget(this.#inputKey());
      this.#setText(found.text);
      this.focus();
    });
  }

  focus(): void {
    this.field().nativeElement.focus();
  }

  /** With a keyboard, Enter sends and Shift+Enter breaks the line; on a touch screen the button sends. */
  protected enter(event: Event): void {
    if (matchMedia('(pointer: coarse)').matches) return;
    event.preventDefault();
    void this.submit();
  }

  protected fileChangeEvent(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (!file) return;
    // `image/png` gives `image` and `png`. A file whose type the browser can't tell has an empty
    // type and is refused.
    const [main, subtype = ''] = file.type.split('/');
    if (main !== 'image' || !this.#types.includes(subtype)) return this.refuseFile();
    this.#choose(file);
  }

  protected refuseFile(): void {
    this.#choose();
    this.#notices.displayNotice('COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME', 2000);
  }

  /**
   * A picture 90 pixels wide lowers the limit to 90, one of 400 leaves it at 128. It starts from
   * the constant each time, so a small picture doesn't affect the next one.
   */
  protected imageLoaded({ original: { size } }: LoadedImage): void {
    this.leastWidth.set(Math.min(LEAST_WIDTH, size.width));
  }

  protected imageCropped({ blob, objectUrl }: ImageCroppedEvent): void {
    // Only the blob is used; an object URL would hold its memory until it is revoked.
    if (objectUrl) URL.revokeObjectURL(objectUrl);
    // A crop that arrives after its picture was removed is dropped here.
    if (!blob || !this.chosen()) return;
    this.imgFile.set(blob);
    // Tested with an empty text, so that a fault of the picture shows before the comment is
    // submitted.
    this.error.set(this.#fault(''));
  }

  protected cancel(): void {
    // The destroy handler skips blank text, so emptying the box keeps a cancelled edit from being
    // left as a draft.
    if (this.edited()) this.#setText('');
    this.cancelled.emit();
  }

  protected removeImage(): void {
    // A new picture goes first, which uncovers the kept one of an edited comment; a second call
    // drops that too.
    if (this.chosen()) this.#choose();
    else this.#dropsImage.set(true);
    this.focus();
  }

  protected async submit(): Promise<void> {
    if (this.isBusy() || this.isOver()) return;
    const text = withoutTags(this.#text()).trim();
    this.error.set(this.#fault(text));
    if (this.error()) return;
    this.isSending.set(true);
    try {
      // On false the text and picture stay as they are, for another try.
      if (!(await this.send()({ text, image: this.imgFile() ?? '', dropsImage: this.#dropsImage() }))) return;
      this.#setText('');
      this.#choose();
    } catch (failure) {
      this.#logger.setLoggerError('CommentComposerComponent', 'editComment', failure);
      this.error.set(this.#refusals.explain(failure));
    } finally {
      this.isSending.set(false);
    }
  }

  #isChanged(): boolean {
    return !!this.chosen() || this.#dropsImage() || this.#isTyped();
  }
  #isTyped(): boolean {
    return this.#text().trim() !== (this.edited()?.text ?? '').trim();
  }
  /**
   * Reads the element directly, so typing doesn't rerun a computed or an effect that calls this.
   */
  #text(): string {
    return this.field().nativeElement.value;
  }
  #box(): Box {
    return this.edited() ? 'edit' : this.replies() ? 'reply' : 'comment';
  }
  #inputKey(): string {
    return this.#thread.inputKey(this.#box());
  }

  /**
   * `leftOver` is cleared first, so the text is taken once. With "Hi" in the box, "Later" goes on
   * a line below it; an empty box gets "Later" alone.
   */
  #takeOver(text: string): void {
    this.#thread.leftOver.set('');
    this.#setText([this.#text().trim(), text].filter(Boolean).join('\n'));
    this.focus();
  }

  /**
   * An empty string means no fault. The messages about length and size come back translated, the
   * other two as translation keys.
   */
  #fault(text: string): string {
    if (text.length > LONGEST_COMMENT) return this.#texts.instant(TOO_LONG, { length: LONGEST_COMMENT }) as string;
    const [chosen, cropped] = [this.chosen(), this.imgFile()];
    // The name comes from the chosen file, since a blob has none, and the size from the cropped
    // blob, since that is what gets sent.
    const picture = chosen && cropped && { name: chosen.name, size: cropped.size };
    const part = (n: number) => this.#texts.instant(`COMMON_RECORD_ICON_BLOCK.ICON_SIZE_VALIDATION_PART${n}`) as string;
    switch (faultOf({ text, picture, keepsPicture: !!this.keptImage() })) {
      case 'empty':
        return 'COMMON_VALIDATION_MESSAGES.VALID_COMMENT_SHOULD_NOT_BE_EMPTY';
      case 'size':
        return `${part(1)} ${mediaTypesEnum.IMAGEMINSIZE} & ${mediaTypesEnum.IMAGEMAXSIZE} ${part(2)}`;
      case 'name':
        return 'COMMON_VALIDATION_MESSAGES.VALID_IMAGE_LENGTH_RESTRICTED';
      default:
        return '';
    }
  }

  /**
   * Without a file this clears the picture. The old crop goes too, so it can't be sent in place of
   * the new one.
   */
  #choose(file?: File): void {
    this.chosen.set(file);
    this.imgFile.set(undefined);
    this.error.set('');
  }

  #setText(text: string): void {
    // Setting `value` from code fires no input event, so the field has to be resized by hand.
    this.field().nativeElement.value = text;
    this.autosize().resizeToFitContent(true);
  }
}
