import { afterNextRender, Component, computed, ElementRef, inject, Injector } from '@angular/core';
import { MatCheckboxModule } from '@angular/material/checkbox';
import { MatRadioModule } from '@angular/material/radio';
import { TranslatePipe } from '@ngx-translate/core';
import {
  keptChoices,
  responseFault,
  type Choices,
  type SurveyQuestion,
} from '../../../domain/engagement/surveys/questions.ts';
import type { Survey } from '../../../domain/engagement/surveys/survey.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { hindranceOf } from '../consultations/consultation-fields.ts';

/** A survey's questions to answer. Its value is the `Choices`. */
@Component({
  selector: 'app-survey-respond',
  imports: [MatCheckboxModule, MatRadioModule, TranslatePipe],
  templateUrl: './survey-respond.component.html',
  styleUrl: '../consultations/choices.scss',
})
export class SurveyRespondComponent extends BoundControl {
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #texts = inject(TextForms);
  readonly #survey = computed(() => this.field().form().place().record as unknown as Survey);
  readonly #choices = computed(() => (this.field().value() ?? {}) as Choices);

  /** Answers keep their order, which is often a scale. */
  protected readonly questions = computed(() => {
    const { is_randomize, surveyQuestionsObj } = this.#survey();
    return is_randomize ? this.#texts.shuffle(surveyQuestionsObj) : surveyQuestionsObj;
  });
  protected readonly hindrance = computed(() =>
    this.#survey().surveyVoteEnable ? '' : hindranceOf(this.#survey(), 'VALIDATION_MESSAGES.1210'),
  );

  override isValid(): boolean {
    const fault = responseFault(this.#survey().surveyQuestionsObj, this.#choices());
    const { error } = this.field().form();
    error.set(fault ?? '');
    return !fault;
  }
  /** A long survey hides what is missing: leads to the first such question. */
  override focus(): void {
    const show = () => {
      const question = this.#host.querySelector('.missing') ?? this.#host.querySelector('.question');
      question?.scrollIntoView({ block: 'center' });
      question?.querySelector('input')?.focus({ preventScroll: true });
    };
    afterNextRender(show, { injector: this.#injector });
  }

  protected chosen(question: SurveyQuestion): readonly number[] {
    return keptChoices(question, this.#choices());
  }
  /** Something chosen here is gone, as the question or an answer was changed meanwhile. */
  protected hasLost(question: SurveyQuestion): boolean {
    return this.chosen(question).length < (this.#choices()[question._id!] ?? []).length;
  }
  protected isMissing(question: SurveyQuestion): boolean {
    return question.must_answer && !this.chosen(question).length && !!this.field().form().error();
  }

  protected choose(question: SurveyQuestion, answerId: number, isTicked = true): void {
    const others = question.multi_select_option ? this.chosen(question).filter((id) => id !== answerId) : [];
    this.field().change({ ...this.#choices(), [question._id!]: isTicked ? [...others, answerId] : others });
  }
}
