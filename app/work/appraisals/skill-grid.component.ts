import { Component, computed, inject, resource, viewChild } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SKILL_RATERS, type SkillRater } from '../../../domain/work/appraisals/skill-template.ts';
import {
  LONGEST_SKILL_RESPONSE,
  SKILL_SCALE,
  type SkillAppraisalElement,
  weighed,
  type WorkSkill,
} from '../../../domain/work/appraisals/work-skill.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { session } from '../../core/session/session.ts';
import { optionOf } from '../../framework/controls/option.ts';
import { BoundControl } from '../../framework/forms/bound-control.ts';
import { EditGridComponent } from '../../framework/grid/edit-grid.component.ts';
import type { CellChange, GridColumn, RowHead } from '../../framework/grid/grid.ts';
import { raterLabels } from './rater-labels.ts';

type Row = SkillAppraisalElement & { isMandatory: string };

const idOf = (row: SkillAppraisalElement) => row.skill_element.element_id;

/** The skills of one sheet, with a response and a rating for each rater. Only the reader's own columns are open. */
@Component({
  selector: 'app-skill-grid',
  imports: [EditGridComponent, TranslatePipe],
  template: `
    @let title = field().label() | translate;
    <h2>{{ title }}</h2>
    @if (rows().length) {
      <app-edit-grid
        [editable]="roles().length > 0"
        [label]="title"
        [head]="head"
        [columns]="columns()"
        [rows]="rows()"
        (cellChange)="type($event)"
      />
    } @else {
      <p>{{ 'LINES.EMPTY' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 8px;
      --grid-lead-width: 104px;
    }
    h2 {
      font-size: 1rem;
      font-weight: 600;
    }
    p {
      color: var(--muted-text-color);
    }
  `,
})
export class SkillGridComponent extends BoundControl {
  readonly #configuration = inject(ConfigurationService);
  readonly #names = inject(LookupNames);
  readonly #texts = inject(TranslateService);
  readonly #isEndUser = session.role === 'ENTERPRISE_END_USER';

  private readonly grid = viewChild(EditGridComponent);
  readonly #sheet = computed(() => this.field().form().place().record as unknown as WorkSkill);
  readonly #lines = computed(() => (this.field().value() ?? []) as SkillAppraisalElement[]);
  readonly #options = resource({
    params: () => this.#sheet().enterprise.enterprise_id,
    loader: ({ params }) => this.#configuration.lookupOptions(SKILL_SCALE, '', params),
  });
  readonly #scale = computed(() => (this.#options.hasValue() ? this.#options.value() : []));
  /** With the ratings given before their codes were taken off the scale. */
  readonly #choices = computed(() => {
    const choices = [...this.#scale()];
    const given = this.#sheet().skill_elements.flatMap((row) =>
      SKILL_RATERS.flatMap((one) => row[`rating_${one}`] ?? []),
    );
    for (const { lookup_id, lookup_name } of given) {
      const NAME = this.#names.lookupLanguageTranslations(lookup_id) || lookup_name;
      if (!optionOf(choices, lookup_id)) choices.push({ ID: lookup_id, NAME, lookup_id, lookup_name });
    }
    return choices;
  });

  protected readonly roles = computed(() => this.#sheet().rates_as ?? []);
  protected readonly rows = computed(() =>
    this.#lines().map((line): Row => ({
      ...weighed(line, this.#sheet(), this.#scale()),
      isMandatory: this.#texts.instant(`COMMON_BUTTONS.BUTTON_${line.is_mandatory ? 'YES' : 'NO'}`) as string,
    })),
  );
  protected readonly head: RowHead<Row> = {
    header: 'WORK_SKILLS_TEMPLATES.WORK_SKILL_ELEMENT_NAME',
    key: idOf,
    name: ({ skill_element }) => skill_element.element_name,
    note: ({ skill_element, element_group }) =>
      [skill_element.element_num, this.#names.lookupLanguageTranslations(element_group?.lookup_id)].join(' · '),
  };
  protected readonly columns = computed((): GridColumn<Row>[] => [
    { field: 'weight', header: 'SPONSOR_BANNERS.SPONSOR_WEIGHT', class: 'text-end', locked: true },
    { field: 'isMandatory', header: 'COMMON_FIELDS.MANDATORY', locked: true },
    ...SKILL_RATERS.flatMap((rater) => this.#columnsOf(rater)),
  ]);

  override focus(): void {
    this.grid()?.focusFault();
  }

  protected type({ row, field, value }: CellChange<Row>): void {
    const [name, part] = field.split('.') as [string, string?];
    const option = optionOf(this.#choices(), value);
    const changed = part ? option && { lookup_id: option.lookup_id, lookup_name: option.lookup_name } : value;
    this.field().change(this.#lines().map((line) => (idOf(line) === idOf(row) ? { ...line, [name]: changed } : line)));
  }

  #columnsOf(rater: SkillRater): GridColumn<Row>[] {
    const [labels, locked] = [raterLabels(rater), !this.roles().includes(rater)];
    const weighted = { field: `weight_rating_${rater}`, header: labels.weighted, class: 'text-end', locked: true };
    const given = (row: Row) =>
      this.#sheet().skill_elements.find((one) => idOf(one) === idOf(row))?.[`rating_${rater}`]?.lookup_id;
    return [
      {
        field: `response_${rater}`,
        header: labels.response,
        multiline: true,
        maxLength: LONGEST_SKILL_RESPONSE,
        width: locked ? 120 : 200,
        locked,
      },
      {
        field: `rating_${rater}.lookup_id`,
        header: labels.rating,
        options: this.#choices(),
        isOffered: (row, id) => id === given(row) || !!optionOf(this.#scale(), id),
        needsChoice: (row) => rater === 'bu_head' && !!given(row),
        leading: rater === (this.roles()[0] ?? 'self'),
        width: locked ? undefined : 130,
        locked,
      },
      ...(this.#isEndUser ? [weighted] : []),
    ];
  }
}
