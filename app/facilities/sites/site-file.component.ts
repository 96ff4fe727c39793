/*
 * Shows and replaces one file of a form. The field's value tells the two states apart: a `File` is
 * a fresh choice, and a text is the folder of the stored file, whose name is in another field of
 * the form. `chosen` and `stored` derive from that value, so at most one of them is set, and the
 * template follows them. A chosen JSON file is also read and checked, and a fault found there
 * makes the control invalid.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { mediaKindOfFile } from '../../../domain/media/media-kind.ts';
import { jsonFileFault } from '../../../domain/records/json-file.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { FilePickerComponent } from '../../framework/controls/file-picker.component.ts';
import { MediaPreviewComponent } from '../../framework/files/media-preview.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import type { FileSpec } from '../../framework/forms/record-files.ts';

/** One file that is sent as it is: media are previewed, JSON is checked as soon as it is chosen. */
@Component({
  selector: 'app-site-file',
  imports: [FilePickerComponent, MediaPreviewComponent, TranslatePipe],
  template: `
    @let label = field().label() | translate;
    <div role="group" [attr.aria-label]="label">
      <span class="label">{{ label }}</span>
      @if (!field().locked()) {
        <app-file-picker
          #control
          [label]="button()"
          [accept]="field().declared().accept"
          [maxsize]="field().declared().maxSize"
          [filename]="stored() ? ('FILES.SAVED' | translate) : ''"
          [mandatory]="field().required()"
          (valueChange)="field().change($event.value ?? null)"
        />
      }
      @if (spec().json) {
        @if (stored(); as stored) {
          <a target="_blank" rel="noopener" [href]="stored.url">{{ 'FACILITIES.OPEN_FILE' | translate }}</a>
        }
      } @else if (chosen() || stored()) {
        <app-media-preview [file]="chosen()" [url]="stored()?.url" [kind]="stored()?.kind" [name]="label" />
      }
      @if (fault.value(); as fault) {
        <p class="fault" role="alert">{{ fault }}</p>
      }
    </div>
  `,
  styleUrl: './site-files.scss',
})
export class SiteFileComponent extends BoundControl {
  readonly button = input('FACILITIES.CHOOSE_FILE');
  readonly #media = inject(MediaUrls);
  readonly #texts = inject(TranslateService);

  protected readonly spec = computed(() => this.field().declared().spec as FileSpec);
  /**
   * Undefined for a stored path or an emptied field, which also keeps `fault` from reading
   * anything.
   */
  protected readonly chosen = computed(() => {
    const value = this.field().value();
    return value instanceof File ? value : undefined;
  });
  protected readonly stored = computed(() => {
    // The folder is this field's own value, and the name comes from the field that the spec names;
    // both are needed for the URL and the kind.
    const [folder, name] = [this.field().value(), String(this.field().form().get(this.spec().name))];
    if (!folder || typeof folder !== 'string') return undefined;
    return { url: this.#media.imageManipulation(folder, name), kind: mediaKindOfFile(name) };
  });
  /**
   * Runs again for each newly chosen file. While `chosen` is undefined the loader does not run, so
   * a stored file is never checked here.
   */
  protected readonly fault = resource({
    params: this.chosen,
    loader: async ({ params: file }) => {
      // Only specs with a `json` part are checked; for media the `&&` below stops before the file
      // is read.
      const check = this.spec().json;
      // A file that can't be read is checked as empty text, so the loader itself doesn't fail on
      // it.
      const fault = check && jsonFileFault(await file.text().catch(() => ''), file.name, check);
      const text = fault && (this.#texts.instant(`VALIDATION_MESSAGES.${fault.code}`) as string);
      // The replacement is a function because a plain string would give "$&" and similar parts of
      // the value a special meaning.
      return text?.replace('&&ARD&&', () => String(fault!.value));
    },
  });

  override isValid(): boolean {
    // The base class checks come first; a fault in the JSON content then blocks the form as well.
    return super.isValid() && !this.fault.value();
  }
}
