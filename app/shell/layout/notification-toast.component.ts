import { Component, ElementRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { MediaKind } from '../../../domain/media/media-kind.ts';
import { InAppNotices } from '../../core/notices/in-app-notices.ts';
import { ImageTransformPipe } from '../../core/sync/image-transform.pipe.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { announceNotifications } from './notification-toasts.ts';

/** A notice that arrives while the person is on any page. */
export interface ToastNotification {
  readonly title?: string;
  readonly messagesData?: {
    readonly image?: string;
    readonly imageenable?: boolean;
    /** Markup. */
    readonly message?: string;
    /** A sound or a film. */
    readonly media?: { readonly kind: MediaKind; readonly url: string };
  };
  /** It closes by itself after so long. */
  readonly seconds?: number;
  /** What a tap does, besides closing it. */
  readonly open?: () => void;
}

/** Shows notices on top of the open page, until each is closed. */
@Component({
  selector: 'app-proximitytoast',
  imports: [ImageTransformPipe, MediaPreviewComponent, TranslatePipe],
  template: `
    <div aria-live="polite">
      @for (notice of notifications(); track notice) {
        <section>
          <div
            class="body"
            role="button"
            tabindex="0"
            (click)="dataClick(notice)"
            (keydown.enter)="dataClick(notice)"
            (keydown.space)="dataClick(notice)"
          >
            @if (notice.title) {
              <h2>{{ notice.title }}</h2>
            }
            @if (notice.messagesData?.image && notice.messagesData?.imageenable) {
              <img [src]="notice.messagesData?.image | imageTransform" alt="" />
            }
            <div [innerHTML]="notice.messagesData?.message ?? ''"></div>
            @if (notice.messagesData?.media; as media) {
              @defer {
                <app-media-preview
                  [kind]="media.kind"
                  [url]="media.url"
                  [name]="notice.title"
                  (click)="$event.stopPropagation()"
                  (keydown)="$event.stopPropagation()"
                />
              }
            }
          </div>
          @if (ring === 'true') {
            <i class="fas fa-bell" aria-hidden="true"></i>
          } @else if (ring === 'false') {
            <i class="fas fa-bell-slash" aria-hidden="true"></i>
          }
          <button type="button" (click)="close(notice)">
            <i class="fas fa-xmark" aria-hidden="true"></i> {{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}
          </button>
        </section>
      }
    </div>
  `,
  styles: `
    :host {
      position: fixed;
      inset: 64px 8px auto auto;
      z-index: 900;
      width: min(360px, calc(100vw - 16px));
    }
    section {
      display: flex;
      align-items: start;
      gap: 8px;
      margin-bottom: 8px;
      padding: 12px 8px 12px 16px;
      border: 1px solid var(--line-color);
      border-radius: 12px;
      background: var(--surface-color);
      color: var(--body-text-color);
      box-shadow: 0 8px 28px rgb(0 0 0 / 18%);
    }
    .body {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
      cursor: pointer;
    }
    h2 {
      margin-bottom: 4px;
      font-size: 0.9375rem;
    }
    img {
      display: block;
      max-height: 160px;
      margin-bottom: 8px;
      border-radius: var(--radius-small);
    }
    section > i {
      line-height: var(--touch-dense);
    }
    button {
      flex: none;
      height: var(--touch-dense);
      padding: 0 8px;
      border: 0;
      border-radius: var(--radius-small);
      background: none;
      color: inherit;
      font-size: 0.8125rem;
      cursor: pointer;
    }
    button:hover {
      background: var(--quiet-color);
    }
    i {
      color: var(--muted-text-color);
    }
  `,
})
export class NotificationToastComponent {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly notifications = signal<readonly ToastNotification[]>([]);
  protected readonly ring: string = 'true';

  constructor() {
    announceNotifications();
    inject(InAppNotices)
      .getObservable()
      .pipe(takeUntilDestroyed())
      .subscribe((notice) => this.addNotification(notice as ToastNotification));
  }

  addNotification(notice: ToastNotification): void {
    this.notifications.update((shown) => [...shown, notice]);
    if (notice.seconds) this.#closeAfter(notice, notice.seconds);
  }
  dataClick(notice: ToastNotification): void {
    notice.open?.();
    this.close(notice);
  }
  close(notice: ToastNotification): void {
    this.notifications.update((shown) => shown.filter((one) => one !== notice));
  }

  /** Toasts stay while they are pointed at or focused, so that none moves away from under a click. */
  #closeAfter(notice: ToastNotification, seconds: number): void {
    setTimeout(() => {
      const isPointedAt = matchMedia('(hover: hover)').matches && this.#host.matches(':hover');
      if (isPointedAt || this.#host.querySelector(':focus-visible')) this.#closeAfter(notice, 1);
      else this.close(notice);
    }, seconds * 1000);
  }
}
