import { afterNextRender, Component, computed, ElementRef, inject, Injector, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import {
  beforeAddingAnswer,
  newAnswer,
  newQuestion,
  questionFault,
  type SurveyQuestion,
} from '../../../domain/engagement/surveys/questions.ts';
import { LONGEST_ANSWER, LONGEST_QUESTION } from '../../../domain/engagement/surveys/survey.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { CheckboxComponent } from '../../framework/controls/checkbox.component.ts';
import { InputComponent } from '../../framework/controls/input.component.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';

/** A survey's questions with their answers, to write or to read. */
@Component({
  selector: 'app-questions-field',
  imports: [ButtonComponent, CheckboxComponent, InputComponent, MatButtonModule, TranslatePipe],
  templateUrl: './questions-field.component.html',
  styleUrl: '../consultations/choices.scss',
})
export class QuestionsFieldComponent extends BoundControl {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);

  protected readonly longest = { question: LONGEST_QUESTION, answer: LONGEST_ANSWER };
  protected readonly questions = computed(() => (this.field().value() ?? []) as readonly SurveyQuestion[]);
  /** By the question's place. */
  protected readonly faults = signal<readonly string[]>([]);

  override isValid(): boolean {
    this.faults.set(this.questions().map(questionFault));
    return !this.faults().some(Boolean);
  }
  override focus(): void {
    this.#focus(`#question-${Math.max(0, this.faults().findIndex(Boolean))}`);
  }

  protected change(place: number, changes: Partial<SurveyQuestion>): void {
    this.#showFault(place, '');
    this.field().change(this.questions().with(place, { ...this.questions()[place]!, ...changes }));
  }
  protected changeAnswerName(survey_answer: string, place: number, row: number): void {
    const answers = this.questions()[place]!.survey_answers;
    this.change(place, { survey_answers: answers.with(row, { ...answers[row], survey_answer }) });
  }

  protected addRow(place: number): void {
    const { faults, mayAdd } = beforeAddingAnswer(this.questions(), place, this.field().form().place().mode === 'edit');
    this.faults.set(faults);
    if (!mayAdd) return;
    const answers = this.questions()[place]!.survey_answers;
    this.change(place, { survey_answers: [...answers, newAnswer()] });
    this.#focus(`#answer-${place}-${answers.length}`);
  }
  protected removeAnswerRow(place: number, row: number): void {
    const answers = this.questions()[place]!.survey_answers;
    if (answers.length > 1) this.change(place, { survey_answers: answers.toSpliced(row, 1) });
    else this.#showFault(place, 'COMMON_VALIDATION_MESSAGES.VALID_ANSWER_EXISTS');
  }

  protected addQuestions(): void {
    if (!this.isValid()) return this.focus();
    this.field().change([...this.questions(), newQuestion()]);
    this.#focus(`#question-${this.questions().length - 1}`);
  }
  protected removeQuestion(place: number): void {
    this.faults.update((faults) => faults.toSpliced(place, 1));
    this.field().change(this.questions().toSpliced(place, 1));
  }

  #showFault(place: number, fault: string): void {
    this.faults.update((faults) => this.questions().map((_, at) => (at === place ? fault : (faults[at] ?? ''))));
  }
  #focus(selector: string): void {
    afterNextRender(() => this.#host.querySelector<HTMLElement>(selector)?.focus(), { injector: this.#injector });
  }
}
