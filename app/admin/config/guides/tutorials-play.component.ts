/*
 * Loads one tutorial by the id in its address and shows its file as a PDF, or in the media preview
 * for other kinds. Everything on the page follows from signals: the id drives the record, the
 * record drives shown, and the title and the failure mark depend on shown. The template shows an
 * error with a retry, the tutorial, or a placeholder while loading.
 */
import { Component, computed, inject, input, linkedSignal, resource } from '@angular/core';
import { RouterLink } from '@angular/router';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { endingOf, playedAs, tutorial } from '../../../../domain/admin/config/tutorial.ts';
import { Collections } from '../../../core/rest/collections.ts';
import { MediaUrls } from '../../../core/sync/media-urls.ts';
import { MediaPreviewComponent } from '../../../framework/files/media-preview.component.ts';
import { PdfViewerComponent } from '../../../framework/files/pdf-viewer.component.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';

/** Shows a tutorial's picture, video or document. */
@Component({
  selector: 'app-tutorials-play',
  imports: [
    MatButtonModule,
    MediaPreviewComponent,
    PageheaderComponent,
    PdfViewerComponent,
    RecordUnreadComponent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <app-pageheader pageName="TUTORIALS" [pageTitle]="titles()" />
    @if (record.error()) {
      <app-record-unread [failure]="record.error()" list="/tutorials/list" (retried)="record.reload()" />
    } @else if (shown(); as shown) {
      <article class="card">
        <p>{{ shown.description }}</p>
        @if (hasFailed()) {
          <p class="fault" role="alert">{{ 'CONFIG_OPTIONS.TUTORIAL_UNPLAYABLE' | translate }}</p>
        } @else if (shown.kind === 'PDF') {
          <app-pdf-viewer [url]="shown.url" (failed)="hasFailed.set(true)" />
        } @else {
          <app-media-preview [url]="shown.url" [kind]="shown.kind" [name]="shown.name" (failed)="hasFailed.set(true)" />
        }
        <div class="actions">
          <a matButton="outlined" routerLink="/tutorials/list">{{ 'COMMON_BUTTONS.BUTTON_CLOSE' | translate }}</a>
          <a matButton [href]="shown.url" [download]="shown.fileName">{{
            'COMMON_BUTTONS.BUTTON_DOWNLOAD' | translate
          }}</a>
        </div>
      </article>
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../../framework/views/record-page.scss',
  styles: `
    :host {
      max-width: 880px;
    }
    .card {
      --media-height: 70vh;
      --media-width: 100%;
    }
    p {
      margin: 0;
      white-space: pre-line;
    }
  `,
})
export class TutorialsPlayComponent {
  /**
   * Has to keep the name of the :id parameter in the route, from which the router fills it.
   */
  readonly id = input.required<string>();
  readonly #tutorials = inject(Collections).of(tutorial);
  readonly #media = inject(MediaUrls);

  /**
   * The loader runs again whenever the id changes, and the template calls reload for a retry.
   */
  protected readonly record = resource({
    params: this.id,
    loader: ({ params }) => this.#tutorials.get(params, [], true),
  });
  protected readonly shown = computed(() => {
    // Reading value() of a resource that failed throws, so hasValue is asked first. Undefined
    // makes the template fall back to its placeholder.
    if (!this.record.hasValue()) return undefined;
    const {
      tutorial_name: name,
      tutorial_file_path: folder,
      tutorial_file_name: file,
      description,
    } = this.record.value();
    const url = this.#media.imageManipulation(folder, file);
    // The download is named after the tutorial and keeps the stored file's ending: a tutorial
    // called Welcome with a pdf file becomes Welcome.pdf.
    return { name, description, url, fileName: `${name}.${endingOf(file)}`, kind: playedAs(this.record.value()) };
  });
  /**
   * The viewers set this to true when they cannot play the file. Each new result of shown sets it
   * back to false, so a failure does not carry over to the next tutorial or to a reloaded one. A
   * plain signal would keep the message.
   */
  protected readonly hasFailed = linkedSignal({ source: this.shown, computation: () => false });
  /**
   * The tutorial's name is passed as plain text; until it is known, a translated general title
   * takes its place.
   */
  protected readonly titles = computed(() => [
    this.shown() ? { value: this.shown()!.name } : { key: 'COMMON_PAGE_TITLES.TUTORIALS' },
  ]);
}
