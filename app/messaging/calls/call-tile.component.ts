/*
 * Shows one person of a call and copes with browsers that refuse to start sound. The video element
 * exists whenever there is a stream, even without a picture, because it plays the sound as well;
 * hasPicture only decides whether it is transparent and the avatar shown. Each loadstart calls
 * play, and a refusal brings up a button that calls it again, this time from a tap.
 */
import { Component, input, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import type { CallPerson } from '../../../domain/messaging/call-record.ts';
import { CallAvatarComponent } from './call-avatar.component.ts';

/** One person in a call: their picture, or their avatar while there is none. */
@Component({
  selector: 'app-call-tile',
  imports: [CallAvatarComponent, MatButtonModule, TranslatePipe],
  template: `
    @if (stream(); as stream) {
      <video
        #video
        playsinline
        [srcObject]="stream"
        [muted]="isOwn()"
        [class.hidden]="!hasPicture()"
        (loadstart)="play(video)"
      ></video>
      @if (isBlocked()) {
        <button matButton="filled" (click)="play(video)">{{ 'CALL.TAP_TO_HEAR' | translate }}</button>
      }
    }
    <div class="middle">
      @if (!hasPicture()) {
        <app-call-avatar [person]="person()" />
      }
      @if (note()) {
        <p>{{ note() | translate }}</p>
      }
    </div>
    <p class="name">
      @if (isMuted()) {
        <i class="fas fa-microphone-slash" role="img" [attr.aria-label]="'CALL.MUTED' | translate"></i>
      }
      {{ name() }}
    </p>
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-items: center;
      min-width: 0;
      min-height: 0;
      overflow: hidden;
      border-radius: 12px;
      background: #2a2e35;
    }
    video {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      object-fit: var(--picture-fit, cover);
    }
    :host(.own) video {
      scale: -1 1;
    }
    .hidden {
      opacity: 0;
    }
    button {
      position: absolute;
      z-index: 1;
    }
    .middle {
      position: relative;
      display: grid;
      gap: 12px;
      justify-items: center;
      padding: 8px;
      text-align: center;
    }
    .name {
      position: absolute;
      inset: auto auto 8px 8px;
      max-width: calc(100% - 16px);
      padding: 2px 8px;
      overflow: hidden;
      border-radius: var(--radius-small);
      background: rgb(0 0 0 / 70%);
      font-size: 0.875em;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
  host: { role: 'group', '[attr.aria-label]': 'name()', '[class.own]': 'isOwn()' },
})
export class CallTileComponent {
  readonly person = input.required<CallPerson>();
  readonly name = input.required<string>();
  readonly stream = input<MediaStream | null>(null);
  /**
   * Separate from stream, since a stream may carry sound alone.
   */
  readonly hasPicture = input(false);
  readonly isMuted = input(false);
  /**
   * Mutes the tile, so that users don't hear themselves, and mirrors the picture through the `own`
   * class.
   */
  readonly isOwn = input(false);
  /**
   * A translation key; the empty string leaves the paragraph out.
   */
  readonly note = input('');

  /** A page that was opened by a link may play no sound before the first tap. */
  protected readonly isBlocked = signal(false);

  protected play(video: HTMLVideoElement): void {
    // Hides the button while the new attempt runs.
    this.isBlocked.set(false);
    // Only a refusal for want of a tap shows the button. Other errors are dropped, such as the
    // AbortError when a new stream interrupts a pending play.
    video.play().catch((error: Error) => this.isBlocked.set(error.name === 'NotAllowedError'));
  }
}
