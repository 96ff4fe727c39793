import {
  afterRenderEffect,
  Component,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PDFDocumentProxy } from 'pdfjs-dist';
import { LoggerService } from '../../core/logger.ts';

const ASSETS = 'assets/pdf/';
/** Sharp enough to zoom into on a phone, without exhausting its memory. */
const MOST_PIXELS_WIDE = 1800;

/** The pages of a PDF document, one below the other. Only those near the screen are drawn. */
@Component({
  selector: 'app-pdf-viewer',
  imports: [TranslatePipe],
  template: `
    @for (text of texts(); track $index) {
      <figure>
        <canvas #sheet aria-hidden="true" [style.aspect-ratio]="ratios()[$index] ?? ratios()[0]"></canvas>
        <p class="visually-hidden">{{ text }}</p>
        <figcaption>{{ 'FILES.PDF_PAGE' | translate: { number: $index + 1, count: $count } }}</figcaption>
      </figure>
    } @empty {
      <progress [attr.aria-label]="'FILES.PDF_LOADING' | translate"></progress>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    figure {
      position: relative;
      margin: 0;
    }
    canvas {
      display: block;
      box-sizing: border-box;
      width: 100%;
      border: 1px solid var(--line-color);
      background: white;
    }
    figcaption {
      margin-top: 4px;
      color: var(--muted-text-color);
      font-size: 0.8125rem;
      text-align: center;
    }
    progress {
      width: 100%;
    }
  `,
})
export class PdfViewerComponent {
  readonly url = input.required<string>();
  readonly failed = output<void>();
  readonly #logger = inject(LoggerService);
  readonly #document = signal<PDFDocumentProxy | undefined>(undefined);

  protected readonly sheets = viewChildren<ElementRef<HTMLCanvasElement>>('sheet');
  /** Each page's text for screen readers, once the page has been drawn. */
  protected readonly texts = signal<readonly string[]>([]);
  protected readonly ratios = signal<Readonly<Record<number, number>>>({});

  constructor() {
    effect((onCleanup) => {
      const ended = new AbortController();
      onCleanup(() => ended.abort());
      this.#open(this.url(), ended.signal).catch((error: unknown) => this.#fail(error, ended.signal));
    });
    afterRenderEffect((onCleanup) => {
      const [pdf, canvases] = [this.#document(), this.sheets().map(({ nativeElement }) => nativeElement)];
      if (!pdf) return;
      const ended = new AbortController();
      const observer = new IntersectionObserver(
        (entries) => {
          for (const { target, isIntersecting } of entries) {
            const canvas = target as HTMLCanvasElement;
            if (!isIntersecting) continue;
            observer.unobserve(canvas);
            this.#draw(pdf, canvases.indexOf(canvas), canvas).catch((error: unknown) =>
              this.#fail(error, ended.signal),
            );
          }
        },
        { rootMargin: '100%' },
      );
      for (const canvas of canvases) observer.observe(canvas);
      onCleanup(() => {
        ended.abort();
        observer.disconnect();
      });
    });
  }

  async #open(url: string, ended: AbortSignal): Promise<void> {
    const { getDocument, GlobalWorkerOptions } = await import('pdfjs-dist/legacy/build/pdf.mjs');
    if (ended.aborted) return;
    const assets = new URL(ASSETS, document.baseURI).href;
    GlobalWorkerOptions.workerSrc = `${assets}worker.js`;
    const loading = getDocument({ url: new URL(url, document.baseURI).href, wasmUrl: assets });
    ended.addEventListener('abort', () => void loading.destroy());
    const pdf = await loading.promise;
    const { width, height } = (await pdf.getPage(1)).getViewport({ scale: 1 });
    this.ratios.set({ 0: width / height });
    this.texts.set(Array.from({ length: pdf.numPages }, () => ''));
    this.#document.set(pdf);
  }

  async #draw(pdf: PDFDocumentProxy, index: number, canvas: HTMLCanvasElement): Promise<void> {
    const page = await pdf.getPage(index + 1);
    const wide = Math.min(MOST_PIXELS_WIDE, canvas.clientWidth * Math.max(2, devicePixelRatio));
    const viewport = page.getViewport({ scale: wide / page.getViewport({ scale: 1 }).width });
    Object.assign(canvas, { width: viewport.width, height: viewport.height });
    this.ratios.update((ratios) => ({ ...ratios, [index]: viewport.width / viewport.height }));
    await page.render({ canvas, viewport }).promise;
    const { items } = await page.getTextContent();
    this.texts.update((texts) => texts.with(index, items.map((item) => ('str' in item ? item.str : '')).join(' ')));
  }

  /** Leaving the page cancels what is under way, which is no failure. */
  #fail(error: unknown, ended: AbortSignal): void {
    if (ended.aborted) return;
    this.#logger.setLoggerError('PdfViewerComponent', 'render', error);
    this.failed.emit();
  }
}
