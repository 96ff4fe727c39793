/*
 * Shows the picture of the signed-in person and falls back to the initials when there is no
 * address or the image fails to load. Both come from SignedInPerson and follow its signals.
 */
import { Component, inject, linkedSignal } from '@angular/core';
import { SignedInPerson } from './signed-in-person.ts';

/** The signed-in person's picture, or the initials while there is none. */
@Component({
  selector: 'app-person-picture',
  template: `
    @if (image()) {
      <img [src]="image()" alt="" (error)="image.set('')" />
    } @else {
      <span [attr.data-initials]="person.initials()"></span>
    }
  `,
  host: { 'aria-hidden': 'true' },
  styles: `
    :host {
      display: inline-grid;
      place-items: center;
      flex: none;
      width: 32px;
      height: 32px;
      overflow: hidden;
      border-radius: 50%;
      background: color-mix(in srgb, currentcolor 16%, transparent);
      font-size: min(0.8125rem, 15px);
      font-weight: 600;
    }
    /* Drawn, not text: the initials would otherwise count as part of the button's visible label. */
    span::before {
      content: attr(data-initials);
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class PersonPictureComponent {
  protected readonly person = inject(SignedInPerson);
  /**
   * Linked rather than computed, because the template sets it to '' when loading fails. A
   * different address from userImg replaces that and is tried anew, while setting the same address
   * again changes nothing.
   */
  protected readonly image = linkedSignal(() => this.person.userImg());
}
