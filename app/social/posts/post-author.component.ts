import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PostContent, PostPerson } from '../../../domain/social/posts/post.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { TimeAgoPipe } from '../../core/dates/time-ago.pipe.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { nameOf, pictureOf } from './comments/person-looks.ts';
import { PostPeople } from './post-people.ts';

/** Who wrote a post, for whom and when. */
@Component({
  selector: 'app-post-author',
  imports: [AvatarComponent, TimeAgoPipe, TranslatePipe],
  template: `
    <app-avatar [picture]="picture()" [name]="fullName()" [class.opens]="opens()" (click)="pictureChosen.emit()" />
    <div>
      <button type="button" class="reach" [disabled]="!opens()" (click)="nameChosen.emit()">
        {{ name() }}
        @if (person()?.nick_name; as nick) {
          <span>({{ nick }})</span>
        }
      </button>
      @if (audience()) {
        <small class="ellipsis" [title]="audience()">{{ audience() }}</small>
      }
      @if (post().publish_datetime; as time) {
        <small>
          <time [attr.datetime]="time" [title]="exactTime()">{{
            'POSTS.POSTED_AGO' | translate: { age: (time | timeAgo) }
          }}</time>
          @if (post().edited) {
            · {{ 'POSTS.EDITED' | translate }}
          }
        </small>
      }
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: 12px;
      min-width: 0;
    }
    app-avatar {
      flex: none;
      align-self: start;
      margin-top: 2px;
    }
    .opens,
    button:enabled {
      cursor: pointer;
    }
    div {
      display: grid;
      align-content: center;
      min-width: 0;
      line-height: 1.35;
    }
    button {
      justify-self: start;
      padding: 0;
      border: 0;
      background: none;
      color: var(--body-text-color);
      font-weight: 600;
      text-align: start;
      overflow-wrap: anywhere;
    }
    button:enabled:hover {
      text-decoration: underline;
    }
    span,
    small {
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      font-weight: 400;
    }
  `,
})
export class PostAuthorComponent {
  readonly #forms = inject(TextForms);
  readonly #dates = inject(DatesService);
  readonly #people = inject(PostPeople);
  readonly person = input.required<PostPerson | undefined>();
  readonly post = input.required<PostContent>();
  readonly audience = input('');
  readonly pictureChosen = output<void>();
  readonly nameChosen = output<void>();

  protected readonly name = computed(() => this.#forms.changeUserNameFormat(this.person()));
  protected readonly opens = computed(() => this.#people.opens(this.person()));
  protected readonly fullName = computed(() => nameOf(this.person()));
  protected readonly picture = computed(() => pictureOf(this.person()));
  protected readonly exactTime = computed(() => this.#dates.dbTimezoneFormatWithHours(this.post().publish_datetime!));
}
