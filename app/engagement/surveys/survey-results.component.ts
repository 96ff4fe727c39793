import { Component, computed, inject, input, signal } from '@angular/core';
import { MatButtonToggleModule } from '@angular/material/button-toggle';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Survey } from '../../../domain/engagement/surveys/survey.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import type { Mode } from '../../framework/forms/form-context.ts';
import { ChartPairComponent } from '../consultations/chart-pair.component.ts';

/** What was answered, how often each question was, and how many have responded. */
@Component({
  selector: 'app-survey-results',
  imports: [ChartPairComponent, DropdownSingleselectComponent, MatButtonToggleModule, TranslatePipe],
  template: `
    <mat-button-toggle-group
      hideSingleSelectionIndicator
      [aria-label]="'CONSULTATIONS.RESULTS' | translate"
      [value]="graph()"
      (change)="graph.set($event.value)"
    >
      <mat-button-toggle value="answers">{{ 'SURVEYS.ANSWERS_GRAPH' | translate }}</mat-button-toggle>
      <mat-button-toggle value="questions">{{ 'SURVEYS.QUESTIONS_GRAPH' | translate }}</mat-button-toggle>
    </mat-button-toggle-group>
    @if (graph() === 'answers') {
      <app-dropdown-singleselect
        label="SURVEYS.QUESTION_CHOICE"
        mandatory
        [options]="questionListOptions()"
        [defaultValue]="place()"
        (valueChange)="place.set(+($event.value ?? 1))"
      />
      <app-chart-pair [figures]="answers()" [total]="question().questioncount" />
    } @else {
      <app-chart-pair [figures]="questions()" [total]="record().count_responses" />
    }
    <h2>{{ 'SURVEYS.RESPONSES' | translate }}</h2>
    <app-chart-pair [figures]="responseCount()" />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--gap);
    }
    mat-button-toggle-group {
      --mat-button-toggle-label-text-size: 0.8125rem;
      justify-self: start;
      max-width: 100%;
    }
    h2 {
      font-size: 1rem;
      font-weight: 600;
    }
  `,
})
export class SurveyResultsComponent {
  readonly record = input.required<Survey>();
  readonly mode = input<Mode>();
  readonly #texts = inject(TranslateService);

  protected readonly graph = signal<'answers' | 'questions'>('answers');
  /** The number of the question whose answers are shown. */
  protected readonly place = signal(1);
  protected readonly question = computed(() => this.record().surveyQuestionsObj[this.place() - 1]!);

  protected readonly questions = computed(() =>
    this.record().surveyQuestionsObj.map(({ survey_question, questioncount = 0 }, i) => ({
      label: `Q${i + 1}`,
      legend: `Q${i + 1} - ${survey_question}`,
      value: questioncount,
    })),
  );
  protected readonly questionListOptions = computed(() =>
    this.questions().map(({ legend }, i) => ({ ID: i + 1, NAME: legend })),
  );
  protected readonly answers = computed(() =>
    this.question().survey_answers.map(({ survey_answer, answercount = 0 }) => ({
      label: survey_answer,
      value: answercount,
    })),
  );
  protected readonly responseCount = computed(() => [
    { label: this.#texts.instant('SURVEYS.RESPONDED') as string, value: this.record().count_responses ?? 0 },
    { label: this.#texts.instant('SURVEYS.PENDING') as string, value: this.record().count_pending ?? 0 },
  ]);
}
