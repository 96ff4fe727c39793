/*
 * Shows what a report is about, so that the person can check it before sending. `sorted` splits
 * the given data into post, user or message, and the other values are computed from that one
 * result. The head shows picture, name and times; below it comes the post's content, or the
 * message's text with its file. A reported person has no more than the head.
 */
import { listedName } from '../../../../domain/records/person.ts';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { MediaKind } from '../../../../domain/media/media-kind.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { TimeAgoPipe } from '../../../core/dates/time-ago.pipe.ts';
import { SafeMarkupPipe } from '../../../core/markup/safe-markup.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { MediaPreviewComponent } from '../../../framework/files/media-preview.component.ts';
import { AvatarComponent } from '../../../framework/table/avatar.component.ts';
import { nameOf, pictureOf } from '../comments/person-looks.ts';
import { PostContentComponent } from '../post-content.component.ts';
import { sorted, type Reported } from './reported.ts';

/** What the report popup is about: a post, a person or a chat message. */
@Component({
  selector: 'app-reported-item',
  imports: [AvatarComponent, MediaPreviewComponent, PostContentComponent, SafeMarkupPipe, TimeAgoPipe, TranslatePipe],
  template: `
    <div class="who">
      <app-avatar [picture]="picture()" [name]="initialsOf()" />
      <div>
        <strong>{{ name() }}</strong>
        @if (nickName()) {
          ({{ nickName() }})
        }
        @if (item().post; as post) {
          <small>{{ 'POSTS.POST_AUDIENCE' | translate }}: {{ audience() }}</small>
          <small>{{ 'MODERATION.POSTED_AGO' | translate: { time: post.updatedTime | timeAgo } }}</small>
        }
        @if (item().user; as user) {
          <small>{{ role() }}</small>
          @if (user.last_active) {
            <small>{{ 'MODERATION.ACTIVE_AGO' | translate: { time: user.last_active | timeAgo } }}</small>
          }
        }
        @if (item().message?.createdAt; as time) {
          <small>
            {{ 'MODERATION.SENT_AGO' | translate: { time: time | timeAgo } }}
            @if (readMark(); as mark) {
              · <i class="fas" [class]="mark === 'UNREAD' ? 'fa-check' : 'fa-check-double'" aria-hidden="true"></i>
              {{ 'MODERATION.' + mark | translate }}
            }
          </small>
        }
      </div>
    </div>
    @if (item().post; as post) {
      <app-post-content tabindex="0" [post]="post" />
    }
    @if (item().message; as message) {
      @if (file(); as file) {
        @if (file.kind === 'OTHER') {
          <a class="file" [href]="file.url" [download]="file.name">
            <span class="ellipsis">{{ file.name }}</span>
            <i class="fas fa-download" aria-hidden="true"></i>
          </a>
        } @else {
          <app-media-preview [url]="file.url" [kind]="file.kind" [name]="file.name" />
        }
      }
      <div class="text" [innerHTML]="message.message_text | safeMarkup"></div>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 8px;
      padding: 12px;
      border: 1px solid var(--line-color);
      border-radius: var(--radius);
      color: var(--body-text-color);
      --media-height: 160px;
    }
    .who,
    .file {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    app-avatar {
      flex: none;
    }
    small {
      display: block;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
    }
    /* The reasons below must stay in sight. */
    app-post-content {
      max-height: 20vh;
      overflow: auto;
    }
    .text {
      overflow-wrap: anywhere;
    }
  `,
})
export class ReportedItemComponent {
  readonly #names = inject(LookupNames);
  readonly #media = inject(MediaUrls);

  readonly data = input.required<Reported>();

  /**
   * The single place where the input is taken apart. At most one branch of the template's content
   * applies, as the data is about one thing.
   */
  protected readonly item = computed(() => sorted(this.data()));
  /**
   * Who wrote the post or the message. Undefined for a reported person, who is then taken from
   * `item().user` by the values below.
   */
  protected readonly author = computed(() => this.item().post?.userdata ?? this.item().message?.created_by);
  protected readonly picture = computed(() => pictureOf(this.item().user ?? this.author()));
  /**
   * Comes from `nameOf`, while the visible name comes from `listedName`, so the two may be written
   * differently.
   */
  protected readonly initialsOf = computed(() => nameOf(this.item().user ?? this.author()));
  protected readonly name = computed(() => listedName(this.item().user ?? this.author()));
  /**
   * Left out for a message with a file, and missing for a reported person, who has no author.
   */
  protected readonly nickName = computed(() => (this.file() ? undefined : this.author()?.nick_name));
  /**
   * Joins the group names with commas, as in `Staff, Parents`. Undefined without a post, in which
   * case the template doesn't show it.
   */
  protected readonly audience = computed(() =>
    this.item()
      .post?.groups.map(({ group_name }) => group_name)
      .join(', '),
  );
  /**
   * A role is either a lookup reference, which is translated by its id, or a plain value, which is
   * shown as it is. A missing role stays undefined.
   */
  protected readonly role = computed(() => {
    const role = this.item().user?.user_role;
    return typeof role === 'object' ? this.#names.lookupLanguageTranslations(role.lookup_id) : role;
  });
  /**
   * The message's attachment, ready for the template: the kind OTHER becomes a download link, and
   * the rest get a preview.
   */
  protected readonly file = computed(() => {
    // The empty object lets posts and people pass through here: all fields are then undefined, and
    // the next line returns.
    const { message_type, message_file_path, message_file_name, file_title } = this.item().message ?? {};
    // Path and name are both needed to build the address. If either is missing or empty, the
    // message is shown as text alone.
    if (!message_file_path || !message_file_name) return undefined;
    const url = this.#media.imageManipulation(message_file_path, message_file_name);
    // `||` makes an empty title fall back to the file's name, which `??` would not. A message with
    // a file is expected to have a type; without one this line throws.
    return { url, name: file_title || message_file_name, kind: message_type!.lookup_name as MediaKind };
  });
  /**
   * Shown for messages that have a file and no `ticks`, and taken from the first status entry. The
   * name also selects icon and text: UNREAD gives a single check and the key `MODERATION.UNREAD`,
   * any other status a double check.
   */
  protected readonly readMark = computed(() => {
    const { ticks, MessageStatus } = this.item().message ?? {};
    return this.file() && !ticks ? MessageStatus?.[0]?.message_status.lookup_name : undefined;
  });
}
