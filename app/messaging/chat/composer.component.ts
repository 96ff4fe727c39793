/*
 * Writes new messages and edits old ones in the chat room it shares through ChatRoom. The text
 * lives in the message box and the attachment in a signal; #draft reads both into one value and
 * #fill writes them back. A new message goes to the room at once and empties the composer, whereas
 * an edit is awaited and closes when it succeeds. While an edit is open, the text that was being
 * written is set aside, and that text is what gets stored as the draft when the page is hidden or
 * left.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { LARGEST_MEDIA, mediaKindOf, type MediaKind } from '../../../domain/media/media-kind.ts';
import { LONGEST_MESSAGE, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { markupOf, plainText } from '../../../domain/messaging/chat/message-text.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { LoggerService } from '../../core/logger.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { Outbox } from '../../core/outbox/outbox.ts';
import { Platform } from '../../core/platform/platform.ts';
import { isAccepted, refusalOf } from '../../framework/controls/accepted-file.ts';
import type { FieldMessage } from '../../framework/controls/field-control.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { MEDIA_TYPES, mediaRefusal } from '../../framework/files/media-refusal.ts';
import { CameraDialogComponent } from './camera-dialog.component.ts';
import { ChatCache } from './chat-cache.ts';
import { byTranslatedText, failureTexts, KIND_MARKS } from './chat-labels.ts';
import { ChatRoom } from './chat-room.ts';
import { ChatdetailsService, type Draft } from './chatdetails-service.ts';
import { MediaCaptureComponent, type Capture } from './media-capture.component.ts';
import { MessageBoxComponent } from './message-box.component.ts';
import { MessageQuoteComponent } from './message-quote.component.ts';
import { PictureCropperComponent } from './picture-cropper.component.ts';

/**
 * The keys double as the list of kinds the attachment sheet offers, so a new kind needs an entry
 * here and in KIND_MARKS.
 */
const ACCEPTED: Readonly<Record<MediaKind, string>> = {
  VIDEO: 'video/*',
  IMAGE: 'image/*',
  AUDIO: 'audio/*',
  OTHER: '',
};
const NO_FILES_OFFLINE = 'REFUSALS.NO_FILES_OFFLINE';
const TOAST_MS = 2000;

/** Writes and edits messages, with their attachments. */
@Component({
  selector: 'app-chat-composer',
  imports: [
    MatButtonModule,
    MediaCaptureComponent,
    MediaPreviewComponent,
    MessageBoxComponent,
    MessageQuoteComponent,
    PictureCropperComponent,
    TranslatePipe,
  ],
  templateUrl: './composer.component.html',
  styleUrl: './composer.component.scss',
  host: { '(window:pagehide)': 'keepDraft()', '(document:visibilitychange)': 'keepDraft()' },
})
export class ComposerComponent {
  readonly #service = inject(ChatdetailsService);
  readonly #cache = inject(ChatCache);
  readonly #sheet = inject(ActionSheet);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #texts = inject(TranslateService);
  readonly #platform = inject(Platform);
  readonly #online = inject(Outbox).online;
  readonly #logger = inject(LoggerService);
  readonly #failureText = failureTexts();
  /** What was being written when an edit began. */
  #setAside?: Draft;
  protected readonly room = inject(ChatRoom);

  readonly sent = output<void>();

  protected readonly box = viewChild.required(MessageBoxComponent);
  protected readonly cropper = viewChild<PictureCropperComponent>('cropper');
  protected readonly imgfile = signal<File | undefined>(undefined);
  protected readonly error = signal<FieldMessage | undefined>(undefined);
  /** A picture is being cut, or an edit saved. */
  protected readonly sendMessage = signal(false);
  protected readonly quoted = computed(() => this.room.editing() ?? this.room.replyingTo());
  /** Cutting an animation would stop it. */
  protected readonly isCropped = computed(() => /^image\/(?!gif)/.test(this.imgfile()?.type ?? ''));
  /**
   * A message under edit that already has a file counts as content, so its text may be removed
   * altogether.
   */
  protected readonly hasContent = computed(
    () => !!(this.box().pieces().length || this.imgfile() || this.room.editing()?.message_file_name),
  );

  constructor() {
    // The box is a required child: reading it before the first render would throw.
    afterNextRender(() => {
      const draft = this.#cache.draft(this.room.name);
      if (draft) this.#fill(draft);
      // On a phone the keyboard would hide what was just opened to be read.
      if (!this.#platform.isHandheld()) this.box().focus();
    });
    inject(DestroyRef).onDestroy(() => this.keepDraft());
    afterRenderEffect(() => {
      // Only these two reads are tracked. #showEdit also reads the box and the attachment, and
      // without untracked each keystroke during an edit would run the effect again and put the
      // message's old text back.
      const [editing, quoted] = [this.room.editing(), this.quoted()];
      untracked(() => {
        this.#showEdit(editing);
        if (quoted) this.box().focus();
      });
    });
    // Whatever error is on display goes when the connection returns, not just the one about files.
    effect(() => this.#online() && this.error.set(undefined));
  }

  protected keepDraft(): void {
    // During an edit the set-aside text is stored, so half an edit does not come back as the draft
    // of a new message.
    this.#cache.storeDraft(this.room.name, this.#setAside ?? this.#draft());
  }

  protected async submit(): Promise<void> {
    if (this.sendMessage() || !this.hasContent()) return;
    // Markup does not count towards the length, and a text of exactly the limit passes.
    const isTooLong = plainText(this.box().pieces()).length > LONGEST_MESSAGE;
    this.error.set(isTooLong ? { text: 'CHAT.TOO_LONG', values: { count: LONGEST_MESSAGE } } : undefined);
    if (isTooLong) return;
    const editing = this.room.editing();
    this.sendMessage.set(true);
    try {
      const cropper = this.cropper();
      const file = cropper ? await cropper.result() : this.imgfile();
      // Attaching leaves a picture's size unchecked, so the cut result is measured here. Returning
      // early still passes through finally, which resets the flag.
      if (file && !this.#fits(file)) return;
      if (editing) await this.#update(editing, this.#draft(file));
      else this.#create(file);
    } catch (error) {
      this.#logger.setLoggerError('ComposerComponent', editing ? 'update' : 'create', error);
      // An edit can fail because the message was deleted meanwhile; the room's copy tells, and
      // that case gets its own text. For a new message editing is undefined, and the general text
      // is used.
      const isDeleted = this.room.messages().some(({ _id, is_deleted }) => _id === editing?._id && is_deleted);
      this.error.set({ text: isDeleted ? 'CHAT.DELETED' : this.#failureText(error) });
    } finally {
      this.sendMessage.set(false);
    }
  }

  protected editCloseClicked(): void {
    // Clearing this runs the effect from the constructor, which brings the set-aside text back.
    this.room.editing.set(undefined);
    this.room.replyingTo.set(undefined);
    this.error.set(undefined);
  }

  protected sendAttachment(chooser: HTMLInputElement): Promise<void> {
    const choose = (kind: MediaKind) => {
      this.error.set(kind === 'OTHER' && !this.#online() ? { text: NO_FILES_OFFLINE } : undefined);
      if (!this.error()) Object.assign(chooser, { accept: ACCEPTED[kind] }).click();
    };
    const entries = (Object.keys(ACCEPTED) as MediaKind[]).map((kind) => ({
      ...KIND_MARKS[kind]!,
      handler: (): unknown => choose(kind),
    }));
    // There is no camera entry during an edit, since #captureImage makes a new message of the
    // shot.
    if (!this.#platform.isHandheld() && this.#platform.isBrowserApp() && !this.room.editing())
      entries.push({ text: 'COMMON_BUTTONS.BUTTON_CAMERA', icon: 'camera', handler: () => this.#captureImage() });
    return this.#sheet.present(byTranslatedText(entries, (key) => this.#texts.instant(key) as string));
  }

  protected fileChangeEvent(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (file) this.attach(file);
  }

  protected attach(file: File): void {
    this.box().focus();
    const kind = mediaKindOf(file.type);
    if (kind === 'IMAGE' && !isAccepted({ name: '', type: file.type }, MEDIA_TYPES.IMAGE)) return this.toast();
    // A picture's size counts once it is cut.
    this.error.set(kind === 'IMAGE' ? undefined : mediaRefusal(file, kind));
    if (!file.size) this.error.set({ text: 'CHAT.EMPTY_FILE' });
    // A refused file also takes away the one attached before.
    this.imgfile.set(this.error() ? undefined : file);
  }

  protected toast(): void {
    this.imgfile.set(undefined);
    this.#notices.displayNotice('COMMON_RECORD_ICON_BLOCK.VALID_IMAGE_FILENAME', TOAST_MS);
  }

  protected getcaptureData({ value }: Capture): void {
    // One file or several may arrive, and flat makes a list of either. The checks run before the
    // first message is created, so one refused file holds back the rest. Text in the box goes with
    // the first message, since #create empties the composer before the next.
    const files = [value].flat();
    if (files.every((file) => this.#fits(file))) for (const file of files) this.#create(file);
  }

  async #captureImage(): Promise<void> {
    const shot = await this.#dialogs.open<File>(CameraDialogComponent, { id: 'Imagecap', width: '688px' });
    if (shot) this.#create(shot);
  }

  #fits(file: File): boolean {
    this.error.set(refusalOf(file, '', LARGEST_MEDIA[mediaKindOf(file.type)]));
    return !this.error();
  }

  #create(file?: File): void {
    // The draft has to be read before #fill empties the box.
    this.room.create(this.#draft(file));
    this.#fill();
    this.sent.emit();
  }

  async #update({ _id }: ChatMessage, draft: Draft): Promise<void> {
    // If the update throws, editing stays set and the person's text remains in the box.
    this.room.take(await this.#service.update(_id, draft));
    this.room.editing.set(undefined);
  }

  /**
   * Passing undefined selects the attached file; a cut picture is passed in to take its place.
   */
  #draft(file = this.imgfile()): Draft {
    const kind = file ? mediaKindOf(file.type) : 'TEXT';
    return { message_text: markupOf(this.box().pieces()), taggedusers: this.box().taggedUsers(), file, kind };
  }

  #fill({ message_text = '', taggedusers, file }: Partial<Draft> = {}): void {
    this.box().fill(message_text, taggedusers);
    this.imgfile.set(file);
  }

  #showEdit(message: ChatMessage | undefined): void {
    if (message) {
      // Going straight from one edit to another keeps the first draft: with "hello" set aside for
      // message A, opening B leaves "hello" in place instead of storing A's text.
      this.#setAside ??= this.#draft();
      this.#fill({ message_text: message.message_text, taggedusers: message.taggedusers });
    } else if (this.#setAside) {
      this.#fill(this.#setAside);
      // Once this is unset, keepDraft reads the box again.
      this.#setAside = undefined;
    }
  }
}
