/*
 * Fills a form from an empty state or a stored post, and sends it as a new post or a change.
 * Reading a post sets the audience before the tags, because the people who can be tagged are
 * looked up by audience, and a changed audience clears them. The file lives in the form's own
 * PostAttachment, whose state decides the post's type and whether saving is possible. `save`
 * checks the input, then hands over to `#create` or `#update`, both of which build their body with
 * `#record`.
 */
import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { ImageCropperComponent } from 'ngx-image-cropper';
import type { MediaKind } from '../../../../domain/media/media-kind.ts';
import { getFiletype } from '../../../../domain/social/posts/post-texts.ts';
import { authorIdOf, groupIdOf, isEmptyPost, LONGEST_POST, type Post } from '../../../../domain/social/posts/post.ts';
import { LoggerService } from '../../../core/logger.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { Refusals } from '../../../core/rest/refusals.ts';
import { STANDARD_HOME } from '../../../core/session/session-service.ts';
import { InterruptedInput } from '../../../core/navigation/interrupted-input.ts';
import { UnsavedInput } from '../../../core/navigation/unsaved-input.ts';
import { sizeText } from '../../../framework/controls/accepted-file.ts';
import { DropdownMultiselectV2Component } from '../../../framework/controls/dropdown-multiselect-v2.component.ts';
import { MediaPreviewComponent } from '../../../framework/files/media-preview.component.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../../framework/table/list-notice.component.ts';
import { PostAuthorComponent } from '../post-author.component.ts';
import { PostContentComponent } from '../post-content.component.ts';
import { PostMediaComponent } from '../post-media.component.ts';
import { PostPeople } from '../post-people.ts';
import { PostReader } from '../post-reader.ts';
import { PostReturn } from '../post-return.ts';
import { PostService, type GroupOption, type PostBody } from '../post-service.ts';
import { audienceOf, AudiencePickerComponent } from './audience-picker.component.ts';
import { PostAttachment } from './post-attachment.ts';

interface TagOption {
  readonly ID: number;
  readonly NAME: string;
}

const KINDS: readonly { kind: MediaKind; icon: string; label: string }[] = [
  { kind: 'IMAGE', icon: 'image', label: 'COMMON_BUTTONS.BUTTON_IMAGE' },
  { kind: 'VIDEO', icon: 'video', label: 'COMMON_BUTTONS.BUTTON_VIDEO' },
  { kind: 'AUDIO', icon: 'music', label: 'COMMON_BUTTONS.BUTTON_AUDIO' },
  { kind: 'OTHER', icon: 'paperclip', label: 'COMMON_BUTTONS.BUTTON_FILE' },
];
/**
 * Both the limit sent with a search for members and the mark by which a possibly cut list is
 * recognised.
 */
const MOST_MEMBERS = 500;

/** Writes a new post or, given an id, changes one. */
@Component({
  selector: 'app-post-form',
  imports: [
    AudiencePickerComponent,
    CdkTextareaAutosize,
    DropdownMultiselectV2Component,
    ImageCropperComponent,
    ListNoticeComponent,
    MatButtonModule,
    MediaPreviewComponent,
    PageheaderComponent,
    PostAuthorComponent,
    PostContentComponent,
    PostMediaComponent,
    TranslatePipe,
  ],
  providers: [PostAttachment],
  templateUrl: './post-form.component.html',
  styleUrl: './post-form.component.scss',
  host: { class: 'whole-form' },
})
export class PostFormComponent implements OnInit {
  readonly #posts = inject(PostService);
  readonly #reader = inject(PostReader);
  readonly #refusals = inject(Refusals);
  readonly #notices = inject(UiUtilsService);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  readonly #interrupted = inject(InterruptedInput);
  /**
   * Provided by this component, so each form has its own attachment and nothing carries over to
   * the next form.
   */
  protected readonly attachment = inject(PostAttachment);
  protected readonly people = inject(PostPeople);
  protected readonly back = inject(PostReturn).back;
  /** From the route and its query. */
  readonly id = input<string>();
  /**
   * "12" becomes 12; a missing id, "0" or a text that is no number becomes undefined.
   */
  readonly groupId = input(undefined, { transform: (id?: string) => Number(id) || undefined });

  protected readonly textBox = viewChild<ElementRef<HTMLElement>>('box');
  protected readonly picker = viewChild(AudiencePickerComponent);
  protected readonly kinds = KINDS;
  protected readonly longest = LONGEST_POST;
  protected readonly titles = computed(() =>
    this.id()
      ? [{ key: 'COMMON_PAGE_TITLES.POST' }, { value: '-' }, { key: 'COMMON_BUTTONS.BUTTON_EDIT' }]
      : [{ key: 'POSTS.NEW_POST' }],
  );
  protected readonly postData = signal<Post | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  protected readonly text = signal(this.#interrupted.find<string>('post') ?? '');
  protected readonly multipleGroups = signal<readonly GroupOption[]>([]);
  protected readonly isTagging = signal(false);
  protected readonly taggedUserOptions = signal<readonly TagOption[]>([]);
  /** What stands in place of people who could not be read. */
  protected readonly taggingNote = signal('');
  protected readonly selectedTaggedUsers = signal<readonly TagOption[]>([]);
  protected readonly rotation = signal(0);
  protected readonly error = signal('');
  protected readonly audienceNames = computed(() =>
    this.multipleGroups()
      .map(({ NAME }) => NAME)
      .join(', '),
  );
  /**
   * Reset only when saving fails. After a success it stays true while the router leaves, so a
   * second press does nothing and the watch for unsaved input stays quiet.
   */
  readonly #isSaving = signal(false);
  protected readonly enabled = computed(() => !this.#isSaving() && !this.attachment.isPending());
  /**
   * The post that is being shared, wrapped in an empty text post so that the writer's own text and
   * file don't appear with it. Undefined while nothing is loaded or when the post shares nothing.
   */
  protected readonly sharedPart = computed(() => {
    const { parent_post, post_type } = this.postData() ?? {};
    return parent_post && { post_text: '', post_type: { ...post_type!, lookup_name: 'TEXT' }, parent_post };
  });
  /**
   * Describes the picked file or else the stored one. The size comes from `ready`, so it is blank
   * for a stored file and while a new one is being prepared; for a picture it is the size of the
   * crop, not of the file as picked.
   */
  protected readonly fileRow = computed(() => {
    const [kept, file] = [this.attachment.kept(), this.attachment.ready()?.file];
    const name = this.attachment.chosen()?.file.name ?? (kept && (kept.post_file_label || kept.post_file_name));
    const icon =
      this.attachment.postType() === 'OTHER' ? (getFiletype(name ?? '') ?? 'lines') : this.attachment.postType();
    return name ? { name, icon: icon.toLowerCase(), size: file ? sizeText(file.size) : '' } : undefined;
  });

  constructor() {
    // Compared without outer spaces, so blanks alone don't count as input. For a new post the
    // comparison is with an empty text.
    const isNew = () => this.text().trim() !== (this.postData()?.post_text ?? '').trim();
    inject(UnsavedInput).watch(() => (isNew() || !!this.attachment.chosen()) && !this.#isSaving());
    // Only the text is handed over, under the same key that `find` reads; a picked file is not.
    this.#interrupted.watch(() => (isNew() ? ['post', this.text()] : undefined));
    // Whoever comes to write starts at once. A stored post is read first.
    afterNextRender(() => this.textBox()?.nativeElement.focus({ preventScroll: true }));
  }

  ngOnInit(): void {
    // Route inputs are not yet set in the constructor, so the id is first read here.
    if (this.id()) void this.getRecordById();
  }

  protected async getRecordById(): Promise<void> {
    try {
      const post = await this.#posts.get(Number(this.id()));
      // Checked before any field is filled, so someone else's post or an archived one never
      // appears in the form. The redirect replaces the address, so going back doesn't lead here
      // again.
      if (authorIdOf(post) !== this.#reader.me || post.is_archive) {
        this.#notices.displayNotice('COMMON_VALIDATION_MESSAGES.VALID_OTHERS_POST_NOT_TO_DELETE_OR_EDIT', 3000);
        return void this.#router.navigate(['/posts', post._id, 'view'], { replaceUrl: true });
      }
      this.postData.set(post);
      // A text left from an interrupted edit wins over the stored one. `??` lets even an empty
      // text win.
      this.text.set(this.#interrupted.find('post') ?? post.post_text);
      this.attachment.checksLeastSize = true;
      this.attachment.kept.set(post.post_file_name ? post : undefined);
      // Set directly and not through changeGroupName, which would close the tagging and clear the
      // tags. It must also come before selectTaggedUsers, which stops when there is no audience.
      this.multipleGroups.set(
        post.groups.map((entry) => ({
          ...entry,
          _id: groupIdOf(entry),
          ID: groupIdOf(entry),
          NAME: this.#reader.audienceOf({ groups: [entry] }),
        })),
      );
      this.selectedTaggedUsers.set(
        post.tagged_users.map(({ user_profile_id, name }) => ({ ID: user_profile_id, NAME: name })),
      );
      // Opens the tagging at once when the post has tags, and drops those who can no longer be
      // tagged.
      if (post.tagged_users.length) await this.selectTaggedUsers();
    } catch (error) {
      this.#logger.setLoggerError('PostFormComponent', 'getRecordById', error);
      this.hasFailed.set(true);
    }
  }

  /**
   * Tags belong to the former audience, so any change of groups empties them and the options.
   */
  protected changeGroupName(groups: readonly GroupOption[]): void {
    this.multipleGroups.set(groups);
    this.coordinatorClose();
  }

  /** Whom one can tag depends on the audience, so that comes first. */
  protected async selectTaggedUsers(): Promise<void> {
    // isValid is called for its effect on the picker here; its answer isn't used.
    if (!this.multipleGroups().length) return void this.picker()?.isValid();
    this.isTagging.set(true);
    // An empty search asks for everybody. With 120 members the list is complete, so a tag that
    // isn't in it is dropped; with 500 it may have been cut, so all tags stay. They also stay when
    // reading failed.
    const members = await this.getActiveMembersById('');
    if (members && members.length < MOST_MEMBERS)
      this.selectedTaggedUsers.update((tags) => tags.filter((tag) => members.some(({ ID }) => ID === tag.ID)));
  }

  protected coordinatorClose(): void {
    this.isTagging.set(false);
    this.selectedTaggedUsers.set([]);
    this.taggedUserOptions.set([]);
  }

  /**
   * Returns just what this search found, while the options gather the results of all searches
   * since the audience last changed. Undefined means failure and must stay distinct from an empty
   * list, which would make selectTaggedUsers drop every tag.
   */
  protected async getActiveMembersById(search: string): Promise<TagOption[] | undefined> {
    const groupIds = this.multipleGroups().map(({ _id }) => _id);
    try {
      const members = await this.#posts.getTaggable(groupIds, search, MOST_MEMBERS);
      // Keyed by ID, so nobody is listed twice: options 1 and 2 with members 2 and 3 give 1, 2 and
      // 3, where 2 carries the newer name.
      const known = new Map([...this.taggedUserOptions(), ...members].map((option) => [option.ID, option]));
      // Writers can't tag themselves.
      known.delete(this.#reader.me);
      this.taggedUserOptions.set([...known.values()]);
      this.taggingNote.set('');
      return members;
    } catch (error) {
      this.#logger.setLoggerError('PostFormComponent', 'getActiveMembersById', error);
      this.taggingNote.set('COMMON_FIELDS.NOT_LOADED');
      return undefined;
    }
  }

  protected fileChangeEvent(kind: MediaKind, chooser: HTMLInputElement): void {
    // Taken first, because clearing the value below also empties the chooser's list.
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    this.error.set('');
    this.rotation.set(0);
    if (file) void this.attachment.fileChangeEvent(kind, file);
  }

  /**
   * `is_published` matters only for a new post; a change is sent without it.
   */
  protected async save(is_published: boolean): Promise<void> {
    if (!this.enabled()) return;
    const stored = this.postData();
    // A file, a text or a shared post is enough. A picked file counts through its name, even
    // before it is ready.
    const isEmpty = !this.fileRow() && isEmptyPost({ post_text: this.text(), parent_post_id: stored?.parent_post_id });
    this.error.set(isEmpty ? 'POSTS.EMPTY' : '');
    // The picker is asked first, so it is checked even when the post is empty.
    if (!this.picker()!.isValid() || isEmpty) return;
    this.#isSaving.set(true);
    try {
      await (stored ? this.#update(stored) : this.#create(is_published));
    } catch (error) {
      this.#logger.setLoggerError(stored ? 'PostEditComponent' : 'PostCreateComponent', 'createRecord', error);
      this.error.set(this.#refusals.explain(error));
      this.#isSaving.set(false);
    }
  }

  async #create(is_published: boolean): Promise<void> {
    const record = { ...this.#record(), enterprise: this.#reader.enterprise, is_published };
    // A falsy result means that the post hasn't reached the server yet, and the writer is told so
    // in place of the usual message.
    const made = await this.#posts.create(record, this.attachment.ready());
    const done = is_published ? 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_PUBLISH_POST' : 'POSTS.DRAFT_SAVED';
    this.#notices.displaytoastMessage(made ? done : 'POSTS.KEPT_OFFLINE');
    // Set only when the post is published to the very group the form was opened for: opened for 7
    // and sent to 3 and 7, it gives 7. For a draft or another audience it is undefined, and the
    // address goes without it.
    const groupId = record.groups.map(groupIdOf).find((id) => id === this.groupId() && is_published);
    await this.#router.navigate([is_published ? STANDARD_HOME : '/posts/mydraft'], {
      replaceUrl: true,
      queryParams: { groupId },
    });
  }

  /**
   * On a conflict the newer post becomes `postData`, so the next press on save is based on it,
   * while the text, groups and file in the form stay as they are. The error is thrown on so that
   * `save` shows it and allows another try.
   */
  async #update(stored: Post): Promise<void> {
    // `kept` is empty after a removal and also after a new pick, so a replaced file is reported as
    // removed too.
    const removed_files = this.attachment.kept() ? [] : ['post_file_path', 'post_poster_path'];
    try {
      await this.#posts.update(stored, { ...this.#record(), removed_files }, this.attachment.ready());
    } catch (error) {
      // Whoever has been told of the other version, and submits again, wants theirs.
      if (parseApiError(error).status === 409) this.postData.set(await this.#posts.get(stored._id));
      throw error;
    }
    this.#notices.displaytoastMessage('POSTS.SAVED');
    this.back();
  }

  /**
   * While the stored file is kept, its label and ratio are left out of the body. Otherwise both
   * are sent, blank and 0 when there is no file. A long name loses its beginning, not its end, so
   * the extension survives.
   */
  #record(): PostBody {
    const { file, ratio = 0 } = this.attachment.ready() ?? {};
    return {
      post_text: this.text(),
      // The server looks the code up by its name.
      post_type: { lookup_id: 0, lookup_name: this.attachment.postType() },
      groups: audienceOf(this.multipleGroups()),
      tagged_users: this.selectedTaggedUsers().map(({ ID, NAME }) => ({ user_profile_id: ID, name: NAME })),
      ...(!this.attachment.kept() && { post_file_label: file?.name.slice(-200) ?? '', post_file_ratio: ratio }),
    };
  }
}
