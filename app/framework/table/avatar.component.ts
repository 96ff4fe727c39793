import { booleanAttribute, Component, computed, inject, input, linkedSignal, resource } from '@angular/core';
import { secondInitial } from '../../core/records/record-owner.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { ZoomableDirective } from '../files/zoomable.directive.ts';

/** Cache buster: published pictures change under the same name. */
const FRESH = `?aa=${Date.now()}`;

/** The picture of a record, or the initials of its name on a colour of its own. */
@Component({
  selector: 'app-avatar',
  imports: [ZoomableDirective],
  template: `
    @if (address(); as source) {
      @if (zooms()) {
        <img appZoomable [src]="source" [alt]="name()" (error)="isMissing.set(true)" />
      } @else {
        <img [src]="source" alt="" loading="lazy" (error)="isMissing.set(true)" />
      }
    } @else if (fallback()) {
      <img [src]="fallback()" alt="" />
    } @else {
      <!-- Drawn by the style, so that they are no part of the text around them. -->
      <span [style.background]="colour()" [attr.data-initials]="initials()"></span>
    }
  `,
  styles: `
    :host {
      display: block;
      width: 40px;
      aspect-ratio: 1;
      container-type: inline-size;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      border-radius: var(--picture-radius, 50%);
      object-fit: cover;
    }
    span {
      display: grid;
      place-items: center;
      width: var(--initials-size, 100%);
      aspect-ratio: 1;
      border-radius: 50%;
      color: #fff;
      /* Large letters still fit their circle. */
      font-size: min(1em, 45cqi);
      font-weight: 600;
    }
    span::before {
      content: attr(data-initials);
    }
  `,
  host: { '[attr.aria-hidden]': 'zooms() && address() ? null : true' },
})
export class AvatarComponent {
  readonly #media = inject(MediaUrls);
  readonly #forms = inject(TextForms);

  /** The picture's folder and name below the asset base. */
  readonly picture = input<string | null>();
  readonly name = input<string | undefined>('');
  /** The address of a picture to show in place of the initials. */
  readonly fallback = input<string>();
  /** The picture is published under a name that stays the same. */
  readonly isPublished = input(false);
  /** A press shows the picture on the whole screen. */
  readonly zooms = input(false, { transform: booleanAttribute });

  protected readonly isMissing = linkedSignal({ source: this.picture, computation: () => false });
  /** The same wherever somebody is shown, also where the last name comes first. */
  protected readonly colour = computed(() => {
    const words = (this.name() ?? '').toLowerCase().split(/[\s,]+/);
    return this.#forms.getDynamicColor(words.toSorted().join(' ').trim());
  });
  protected readonly initials = computed(() => {
    const name = (this.name() ?? '').trim();
    return name.charAt(0).toUpperCase() + secondInitial(name);
  });
  protected readonly address = computed(() => {
    const picture = this.picture();
    if (!picture || this.isMissing()) return undefined;
    if (this.isPublished()) return this.#media.imageManipulation(picture) + FRESH;
    return this.#copy.value() ?? this.#media.imageManipulation(picture);
  });

  /** On a device the synced copy, when there is one. */
  readonly #copy = resource({
    params: () => (this.isPublished() ? undefined : (this.picture() ?? undefined)),
    loader: async ({ params: picture }) => {
      const end = picture.lastIndexOf('/');
      return this.#media.getOfflineMediaFiles(picture.slice(0, end), picture.slice(end + 1)).catch(() => undefined);
    },
  });
}
