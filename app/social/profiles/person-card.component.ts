/*
 * Draws the head of a person's page from a profile, with room for projected content beside the
 * name. Name and picture are computed from the `profile` input, so a new profile updates both
 * together. `picture` decides the layout: with one, the avatar sits in a button that calls
 * `enlarge`; without one, it stands in a plain box and gets the name only.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { ImageZoom } from '../../framework/files/image-zoom.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';

/** The head of a page about a person: picture, name, one line about them, and what the page adds. */
@Component({
  selector: 'app-person-card',
  imports: [AvatarComponent, TranslatePipe],
  template: `
    <div class="cover"></div>
    @if (picture()) {
      <button class="picture" type="button" [attr.aria-label]="'MY_PROFILE.ENLARGE' | translate" (click)="enlarge()">
        <app-avatar [picture]="picture()" [name]="name()" />
      </button>
    } @else {
      <div class="picture"><app-avatar [name]="name()" /></div>
    }
    <div class="about">
      <div>
        <h2>{{ name() }}</h2>
        <p>{{ line() }}</p>
      </div>
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      display: grid;
      overflow: hidden;
      border: 1px solid var(--line-color);
      border-radius: var(--surface-radius);
      background: var(--surface-color);
    }
    .cover {
      height: 88px;
      background: linear-gradient(
        120deg,
        var(--accent-color),
        color-mix(in srgb, var(--accent-color) 45%, var(--surface-color))
      );
    }
    .picture {
      justify-self: start;
      margin: -52px 16px 0;
      padding: 4px;
      border: 0;
      border-radius: 50%;
      background: var(--surface-color);
    }
    button {
      cursor: zoom-in;
    }
    app-avatar {
      width: 96px;
      font-size: 2rem;
    }
    .about {
      display: grid;
      gap: 16px;
      padding: 8px 20px 20px;
      overflow-wrap: anywhere;
    }
    h2 {
      font-size: 1.375rem;
      font-weight: 700;
    }
    p {
      color: var(--muted-text-color);
    }
    @media (min-width: 768px) {
      .about {
        display: flex;
        flex-wrap: wrap;
        gap: 16px 40px;
        align-items: center;
      }
    }
  `,
})
export class PersonCardComponent {
  readonly profile = input.required<ShownProfile>();
  /**
   * Optional; without it the paragraph under the name stays empty.
   */
  readonly line = input('');
  readonly #zoom = inject(ImageZoom);
  readonly #urls = inject(MediaUrls);

  protected readonly name = computed(() => `${this.profile().f_name} ${this.profile().l_name}`);
  protected readonly picture = computed(() => {
    const { user_image_path, user_image_name } = this.profile();
    // Both parts must be there, as half a path would still count as a picture in the template.
    // `a/b` and `c.png` give `a/b/c.png`.
    return user_image_path && user_image_name ? `${user_image_path}/${user_image_name}` : '';
  });

  /**
   * Reached only through the button, so `picture()` is filled here. The avatar gets the bare path,
   * while the zoom gets what `imageManipulation` makes from it.
   */
  protected enlarge(): void {
    void this.#zoom.open({ url: this.#urls.imageManipulation(this.picture()), title: this.name() });
  }
}
