/*
 * Lets a person write a query script in a growing text area, or read it as plain text when the
 * field is locked. Each keystroke goes to the bound field, from which the script and then its
 * fault are computed again. The fault stays hidden until the area loses focus or the form asks
 * whether the field is valid. A button opens the guide to the language in a dialog.
 */
import { CdkTextareaAutosize } from '@angular/cdk/text-field';
import { Component, computed, ElementRef, inject, signal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { queryFault } from '../../../domain/reports/query/parse-query.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/**
 * Shown as the placeholder. It demonstrates that a name listed in dynamicParams is used in the
 * query with a dollar sign, here since and $since.
 */
const EXAMPLE = `const dynamicParams = ['since'];
{
  "tablename": "events",
  "match": { "start_datetime": { "from": "$since" } },
  "columns": { "Organizer": "organizer", "Events": { "count": true } },
  "group": ["Organizer"],
  "sort": ["-Events"]
}`;

/** A query script. Once the field has been left, it says where the script is faulty. */
@Component({
  selector: 'app-query-field',
  imports: [CdkTextareaAutosize, MatButtonModule, MatFormFieldModule, MatInputModule, TranslatePipe],
  styles: `
    mat-form-field {
      width: 100%;
    }
    textarea,
    pre {
      font:
        0.8125rem / 1.5 ui-monospace,
        Menlo,
        Consolas,
        monospace !important;
    }
    pre {
      margin: 4px 0 0;
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
    .fault {
      padding: 4px 16px 0;
      color: var(--mat-sys-error);
    }
  `,
  template: `
    @if (field().locked()) {
      <p>{{ field().label() | translate }}</p>
      <pre>{{ script() || '–' }}</pre>
    } @else {
      <button matButton type="button" (click)="openGuide()">
        <i class="fas fa-book-open" aria-hidden="true"></i> {{ 'REPORTS.QUERY_GUIDE' | translate }}
      </button>
      <mat-form-field appearance="outline" subscriptSizing="dynamic" floatLabel="always">
        <mat-label>{{ field().label() | translate }}</mat-label>
        <textarea
          #area
          matInput
          cdkTextareaAutosize
          spellcheck="false"
          autocapitalize="off"
          [cdkAutosizeMinRows]="8"
          [cdkAutosizeMaxRows]="30"
          [placeholder]="example"
          [value]="script()"
          (input)="field().change(area.value)"
          (blur)="isJudged.set(true)"
        ></textarea>
      </mat-form-field>
      @if (isJudged() && fault(); as fault) {
        <p class="fault" role="alert">{{ 'REPORTS.QUERY_FAULT' | translate: { fault } }}</p>
      }
    }
  `,
})
export class QueryFieldComponent extends BoundControl {
  readonly #dialogs = inject(Dialogs);
  /**
   * Undefined while the field is locked, because the template then has no text area; focus() does
   * nothing in that case.
   */
  protected readonly area = viewChild<ElementRef<HTMLTextAreaElement>>('area');
  protected readonly example = EXAMPLE;
  protected readonly script = computed(() => String(this.field().value() ?? ''));
  protected readonly fault = computed(() => queryFault(this.script()));
  protected readonly isJudged = signal(false);

  /**
   * Marks the script as judged, so that submitting shows the fault even if the person never
   * entered the field. A locked field counts as valid, since its script can't be corrected here.
   */
  override isValid(): boolean {
    this.isJudged.set(true);
    return this.field().locked() || !this.fault();
  }
  override focus(): void {
    this.area()?.nativeElement.focus();
  }

  protected async openGuide(): Promise<void> {
    // Imported on the first click, so the guide's code isn't loaded along with the field.
    const { QueryGuideComponent } = await import('./query-guide.component.ts');
    await this.#dialogs.open(QueryGuideComponent, { width: '820px' });
  }
}
