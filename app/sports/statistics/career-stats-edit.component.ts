import { Component, inject, resource } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { TranslatePipe } from '@ngx-translate/core';
import type { AthleteSummaryStats } from '../../../domain/sports/statistics/career-stats.ts';
import {
  type Figure,
  type Figures,
  ONLY_NUMBERS,
  readFigure,
  shownFigure,
} from '../../../domain/sports/statistics/figure-values.ts';
import type { SportFigures } from '../../../domain/sports/statistics/sport-figures.ts';
import { amountSample } from '../../core/amounts.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { UserService } from '../../core/users/user-service.ts';
import type { Draft } from '../../framework/forms/form-context.ts';
import { FormStore } from '../../framework/forms/form-store.ts';
import { FormComponent } from '../../framework/forms/form.component.ts';
import type { Layout } from '../../framework/forms/layout.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import type { Athlete } from './athlete-sports.ts';
import { careerReader } from './career-reader.ts';

export interface CareerEdit {
  readonly athlete: Athlete;
  readonly figures: SportFigures;
  readonly sportDisplayName: string;
}

/** Opened anew for each athlete and sport, and saves only after their record was read. */
@Component({
  selector: 'app-career-stats-edit',
  imports: [AvatarComponent, FormComponent, ListNoticeComponent, MatButtonModule, MatDialogModule, TranslatePipe],
  template: `
    <header>
      <app-avatar [picture]="picture" [name]="name" />
      <div>
        <h2 mat-dialog-title>{{ name }}</h2>
        <p>{{ 'SPORTS_STATS.CAREER_IN' | translate: { sport: data.sportDisplayName } }}</p>
      </div>
    </header>
    @if (stored.hasValue()) {
      <app-form inDialog [form]="form" [layout]="layout" (submitted)="save()" (cancelled)="cancelPopup()" />
    } @else {
      @if (stored.error()) {
        <app-list-notice reason="failed" (retried)="stored.reload()" />
      } @else {
        <div class="waiting" aria-busy="true"></div>
      }
      <mat-dialog-actions align="end">
        <button matButton type="button" (click)="cancelPopup()">
          {{ 'COMMON_BUTTONS.BUTTON_CANCEL' | translate }}
        </button>
      </mat-dialog-actions>
    }
  `,
  styles: `
    header {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: 20px 24px 12px;
    }
    h2 {
      padding: 0;

      &::before {
        display: none;
      }
    }
    p {
      color: var(--muted-text-color);
    }
    .waiting {
      height: 280px;
    }
  `,
})
export class CareerStatsEditComponent {
  protected readonly data = inject<CareerEdit>(MAT_DIALOG_DATA);
  readonly #dialog = inject(MatDialogRef);
  readonly #users = inject(UserService);
  readonly #read = careerReader('CareerStatsEditComponent');

  protected readonly name = inject(TextForms).changeUserNameFormat(this.data.athlete);
  protected readonly picture = pictureAt(this.data.athlete.user_image_path, this.data.athlete.user_image_name);
  readonly #sample = amountSample();
  #record?: AthleteSummaryStats;
  get #figures(): Figures {
    return this.#record?.stats ?? {};
  }
  protected readonly form = new FormStore<Figures>();
  protected readonly layout: Layout<Figures> = this.data.figures.career.map(({ field, label, maxLength }) => ({
    name: field,
    label,
    control: 'text',
    max: maxLength,
    check: ({ values }) =>
      this.#figureOf(values[field] ?? '', field, maxLength) === undefined ? ONLY_NUMBERS : undefined,
  }));
  protected readonly stored = resource({
    loader: async () => {
      this.#record = await this.#latest();
      this.form.load(this.#shown());
      return true;
    },
  });

  constructor() {
    // The form sees to Escape once it is there.
    this.#dialog
      .keydownEvents()
      .subscribe(({ key }) => key === 'Escape' && !this.stored.hasValue() && this.cancelPopup());
  }

  #latest(): Promise<AthleteSummaryStats | undefined> {
    return this.#read(this.data.athlete._id, this.data.figures.sport);
  }
  #shown(): Figures {
    return this.#each(this.#figures, (figure, _, maxLength) => shownFigure(figure, this.#sample, maxLength));
  }

  protected save(): Promise<boolean> {
    const { athlete, figures } = this.data;
    const isNew = !this.#record;
    return this.form.submit({
      send: ({ values }) => {
        const stats = this.#each(values, (figure, field, maxLength) => this.#figureOf(figure, field, maxLength)!);
        const body = { enterprise: athlete.enterprise, user_profile_id: athlete._id, stats, is_enabled: true };
        return this.#record
          ? this.#users.updateSummaryStats(body, this.#record, figures.sport)
          : this.#users.createSummaryStats(body, figures.sport);
      },
      renew: async () => {
        this.#record = await this.#latest();
        return this.form.renew(this.#shown());
      },
      toast: `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${isNew ? 'CREATE' : 'EDIT'}`,
      codes: { 500: 'SPORTS_STATS.NOT_SAVED' },
      log: ['CareerStatsEditComponent', isNew ? 'createRecord' : 'updateRecord'],
      exit: () => this.#dialog.close(),
    });
  }

  /** What is stored already stays as it is. */
  #figureOf(typed: Figure, field: string, maxLength: number): Figure | undefined {
    const stored = this.#figures[field];
    return stored !== undefined && typed === shownFigure(stored, this.#sample, maxLength)
      ? stored
      : readFigure(typed, field, this.#sample, { maxLength, countsOf: 'career' });
  }
  #each(stats: Draft<Figures>, change: (figure: Figure, field: string, maxLength: number) => Figure): Figures {
    const changed = this.data.figures.career.flatMap(({ field, maxLength }) =>
      stats[field] == null ? [] : [[field, change(stats[field], field, maxLength)] as const],
    );
    return Object.fromEntries(changed);
  }

  protected cancelPopup(): void {
    if (!this.form.busy()) this.#dialog.close();
  }
}
