/*
 * Turns the reason for an empty list into an icon or logo, a title and a hint, all looked up from
 * one table of translation keys. The same title and hint feed both the template and a spoken
 * announcement. A failure is the exception: it is left to the host's alert role and is the one
 * reason that brings a button, whose press goes to the parent through `retried`.
 */
import { LiveAnnouncer } from '@angular/cdk/a11y';
import { Component, computed, effect, inject, input, output } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { session } from '../../core/session/session.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';

/**
 * The keys are also the type of the allowed reasons, so a reason added here needs no other
 * declaration. `icon` is the end of a class name: "lock" becomes "fa-lock".
 */
const NOTICES = {
  failed: { icon: 'triangle-exclamation', title: 'LISTS.FAILED', hint: 'LISTS.FAILED_HINT' },
  closed: { icon: 'lock', title: 'LISTS.CLOSED', hint: 'LISTS.CLOSED_HINT' },
  unmatched: { icon: 'magnifying-glass', title: 'LISTS.NO_MATCH', hint: 'LISTS.NO_MATCH_HINT' },
  unasked: { icon: 'filter', title: 'LISTS.CHOOSE', hint: 'LISTS.CHOOSE_HINT' },
  empty: { icon: 'inbox', title: 'LISTS.EMPTY', hint: 'LISTS.EMPTY_HINT' },
} as const;
export type NoticeReason = keyof typeof NOTICES;

/** Says why a list shows no rows. */
@Component({
  selector: 'app-list-notice',
  imports: [ImageTransformPipe, MatButtonModule, TranslatePipe],
  template: `
    @if (reason() === 'empty' && emptyLogo() && look?.enterprise_top_image_file_name; as name) {
      <img [src]="look!.enterprise_top_image_file_path | imageTransform: name" alt="" />
    } @else {
      <i class="fas fa-{{ notice().icon }}" aria-hidden="true"></i>
    }
    <strong>{{ notice().title | translate }}</strong>
    <p>{{ hint() | translate }}</p>
    @if (reason() === 'failed') {
      <button matButton="outlined" type="button" (click)="retried.emit()">{{ 'LISTS.TRY_AGAIN' | translate }}</button>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 4px;
      padding: 40px 16px;
      text-align: center;
    }
    img {
      max-width: 200px;
      height: 64px;
      margin-bottom: 8px;
      object-fit: contain;
    }
    i {
      margin-bottom: 8px;
      color: var(--muted-text-color);
      font-size: 1.5rem;
    }
    p {
      color: var(--muted-text-color);
      font-size: 0.875rem;
    }
    button {
      margin-top: 12px;
    }
  `,
  host: { '[attr.role]': "reason() === 'failed' ? 'alert' : null" },
})
export class ListNoticeComponent {
  readonly reason = input.required<NoticeReason>();
  readonly emptyText = input<string>();
  /**
   * Takes effect for the reason "empty" alone, and only if the settings name a picture file;
   * otherwise the icon is drawn.
   */
  readonly emptyLogo = input<boolean>();
  protected readonly look = session.uiSettings;
  readonly retried = output<void>();

  protected readonly notice = computed(() => NOTICES[this.reason()]);
  /**
   * The page's text replaces the hint for "empty" alone, and an empty string falls back to the
   * default. It goes through translation like the built-in hints, so a key can be passed. With the
   * reason "closed" it is ignored and LISTS.CLOSED_HINT stays.
   */
  protected readonly hint = computed(() => (this.reason() === 'empty' && this.emptyText()) || this.notice().hint);

  constructor() {
    // Both services are fetched here because the effect's callback runs outside the injection
    // context, where `inject` throws.
    const announcer = inject(LiveAnnouncer);
    const texts = inject(TranslateService);
    // Few screen readers read out a status that comes together with its text, as this one does.
    effect(() => {
      const lines = [this.notice().title, this.hint()];
      // The alert role already has a failure read out, so announcing it too could say it twice.
      if (this.reason() !== 'failed')
        void announcer.announce(lines.map((line) => texts.instant(line) as string).join('. '));
    });
  }
}
