import { Component, effect, input, signal } from '@angular/core';
import { AvatarComponent } from '../table/avatar.component.ts';
import type { LinePicture } from './lines-declaration.ts';

/** The picture at the start of a line, also one that was picked and is not stored yet. */
@Component({
  selector: 'app-line-picture',
  imports: [AvatarComponent],
  template: `
    @if (unsent(); as address) {
      <img [src]="address" alt="" />
    } @else {
      @let picture = shown().picture;
      <app-avatar [picture]="typeof picture === 'string' ? picture : null" [name]="shown().name" />
    }
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      width: 40px;
    }
    img {
      display: block;
      width: 100%;
      aspect-ratio: 1;
      border-radius: 50%;
      object-fit: cover;
    }
  `,
})
export class LinePictureComponent {
  readonly shown = input.required<LinePicture>();
  protected readonly unsent = signal('');

  constructor() {
    effect((cleanUp) => {
      const { picture } = this.shown();
      const address = picture instanceof Blob ? URL.createObjectURL(picture) : '';
      this.unsent.set(address);
      if (address) cleanUp(() => URL.revokeObjectURL(address));
    });
  }
}
