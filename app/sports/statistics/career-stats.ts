import { inject, Injectable } from '@angular/core';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { Dialogs } from '../../core/dialogs/dialogs.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { AthleteSports, type Athlete } from './athlete-sports.ts';
import { StatsEntryRights } from './entry-rights.ts';

@Injectable({ providedIn: 'root' })
export class CareerStats {
  readonly #sports = inject(AthleteSports);
  readonly #rights = inject(StatsEntryRights);
  readonly #sheet = inject(ActionSheet);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(UiUtilsService);
  readonly #forms = inject(TextForms);

  /** Opens the popup for one of the athlete's sports, and asks which if there are several. */
  async edit(athlete: Athlete): Promise<void> {
    const [sports, { CareerStatsEditComponent }] = await Promise.all([
      this.#sports.of(athlete),
      import('./career-stats-edit.component.ts'),
    ]);
    const entries = sports.flatMap(({ ID, NAME, sport }) => {
      const figures = figuresOf(sport.sport_name);
      if (!figures || !this.#rights.mayEditCareer(ID)) return [];
      const config = { data: { athlete, figures, sportDisplayName: NAME }, width: '640px', disableClose: true };
      return [{ text: NAME, handler: () => this.#dialogs.open(CareerStatsEditComponent, config) }];
    });
    if (entries.length > 1) await this.#sheet.present(entries, this.#forms.changeUserNameFormat(athlete));
    else if (entries[0]) await entries[0].handler();
    else this.#notices.displayWarningMessage('SPORTS_STATS.NO_CAREER_SPORT');
  }
}
