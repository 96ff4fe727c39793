import { Component, computed, inject, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { CallSignal } from '../../../domain/messaging/call-signals.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import { MediaUrls } from '../sync/media-urls.ts';

export const callerName = ({ user }: CallSignal) => fullName(user);

/** Closes with true for an answer and false for a refusal. */
@Component({
  selector: 'app-incoming-call',
  imports: [MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <div class="face" aria-hidden="true">
      @if (picture(); as source) {
        <img [src]="source" alt="" (error)="picture.set(undefined)" />
      } @else {
        <i class="fas fa-phone-volume"></i>
      }
    </div>
    <h2 mat-dialog-title>{{ name }}</h2>
    <mat-dialog-content>
      <p>{{ 'CALL.INCOMING_CALL' | translate }}</p>
      @if (others()) {
        <p class="others">{{ others() }}</p>
      }
    </mat-dialog-content>
    <mat-dialog-actions>
      <button class="decline" matButton="filled" [mat-dialog-close]="false">
        <i class="fas fa-phone-slash" aria-hidden="true"></i> {{ 'CALL.DECLINE' | translate }}
      </button>
      <button class="answer" matButton="filled" [mat-dialog-close]="true">
        <i class="fas fa-phone" aria-hidden="true"></i> {{ 'CALL.ANSWER' | translate }}
      </button>
    </mat-dialog-actions>
  `,
  styles: `
    .face {
      display: grid;
      place-items: center;
      width: 88px;
      height: 88px;
      margin: 32px auto 0;
      overflow: hidden;
      border-radius: 50%;
      background: var(--accent-color);
      color: var(--button-primary-text-color);
      font-size: 2rem;
      box-shadow: 0 0 0 8px color-mix(in srgb, var(--accent-color) 16%, transparent);
    }
    img {
      width: inherit;
      height: inherit;
      object-fit: cover;
    }
    h2,
    p {
      text-align: center;
    }
    p {
      margin: 0;
    }
    .others {
      margin-top: 4px;
      color: var(--muted-text-color);
    }
    mat-dialog-actions {
      gap: 12px;
      padding: 16px 24px 24px;
    }
    button {
      flex: 1;
      /* Long words stand below each other. */
      min-width: max-content;
      min-height: 48px;
      padding-inline: 12px;
      white-space: nowrap;
    }
    /* The colours of every telephone, whatever the theme. */
    button.decline {
      background: #d93025;
      color: #fff;
    }
    button.answer {
      background: #188038;
      color: #fff;
    }
    button i {
      margin-inline-end: 8px;
    }
  `,
})
export class IncomingCallComponent {
  readonly #call = inject<CallSignal>(MAT_DIALOG_DATA);
  readonly #path = pictureOf(this.#call.user);
  protected readonly picture = signal(this.#path && inject(MediaUrls).imageManipulation(this.#path));
  readonly name = callerName(this.#call);
  /** The group, or who else is called. */
  readonly others = computed(() => {
    const { group, usernames } = this.#call;
    return (typeof group === 'object' ? group?.group_name : group) || usernames;
  });
}
