import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { ShowcaseComponent, type Subject } from '../showcase/showcase.component.ts';
import { personCard, portraitOf } from './cards.ts';
import { readingStar, viewTitle } from './page-reads.ts';
import { StarTabsComponent } from './star-tabs.component.ts';

@Component({
  selector: 'app-coach-view',
  imports: [ShowcaseComponent, StarTabsComponent],
  template: `
    <app-showcase
      pageName="COACHES"
      [pageTitle]="pageTitle()"
      [subject]="subject()"
      [failure]="read.error()"
      [related]="{ coach: id() }"
      [moreTabs]="shared.tabs()"
      (retried)="read.reload()"
    />
    <app-star-tabs #shared type="COACHES" [star]="coach()" [matches]="[['coach_id', id()]]" [sportName]="sportName()" />
  `,
})
export class CoachViewComponent {
  readonly id = input.required<string>();
  readonly sportName = input.required<string>();
  readonly #texts = inject(TranslateService);

  protected readonly read = readingStar('COACHES', this.id, ['CoachViewComponent', 'getRecordById']);
  protected readonly coach = this.read.value;
  protected readonly pageTitle = computed(() => viewTitle('COMMON_PAGE_TITLES.COACHES', this.coach()?.playerName));
  protected readonly subject = computed((): Subject | undefined => {
    const coach = this.coach();
    if (!coach) return undefined;
    const sportNameStr = coach.sportNameArray.map(({ NAME }) => NAME).join(', ');
    const age = coach.facts?.age && (this.#texts.instant('STAR_PAGES.AGED', coach.facts) as string);
    const lines = [sportNameStr, [coach.enterprise.enterprise_name, age].filter(Boolean).join(' · ')];
    return { id: coach._id, name: personCard(coach).title, picture: portraitOf(coach), lines };
  });
}
