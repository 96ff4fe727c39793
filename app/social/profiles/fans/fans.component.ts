/*
 * Shows one fan's page: a card, two sliders of followed people and teams, and recent videos for
 * those who may view the media library. The id drives a single read of the profile, and the page
 * shows a skeleton, the fan or a failure notice according to how that read stands. The sliders get
 * just the id and the videos get the whole profile; these parts read their own data, so one of
 * them can fail while the rest stays.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { LoggerService } from '../../../core/logger.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { MyProfileService } from '../../../core/users/my-profile-service.ts';
import type { PageTitleItem } from '../../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../../framework/kinds/page-context.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';
import { PersonCardComponent } from '../person-card.component.ts';
import { FollowedSliderComponent } from './followed-slider.component.ts';
import { RecentVideosComponent } from './recent-videos.component.ts';

/** One fan: whom and what they follow, and their latest videos. */
@Component({
  selector: 'app-fans',
  imports: [
    FollowedSliderComponent,
    PageheaderComponent,
    PersonCardComponent,
    RecentVideosComponent,
    RecordUnreadComponent,
  ],
  template: `
    <app-pageheader
      pageName="FANS"
      showDependencySubMenu
      [pageTitle]="titles()"
      [defaultView]="query['defaultView']"
      [selectedMenuId]="query['selectedMenuId']"
      [selectedSubMenuId]="query['selectedSubMenuId']"
    />
    @if (fan.hasValue()) {
      <app-person-card [profile]="fan.value()" [line]="homeTown()" />
      <div class="sliders">
        <app-followed-slider class="card" kind="users" [fanId]="id()" />
        <app-followed-slider class="card" kind="teams" [fanId]="id()" />
      </div>
      @if (hasLibrary) {
        <app-recent-videos class="card" [fan]="fan.value()" />
      }
    } @else if (fan.error()) {
      <app-record-unread [failure]="fan.error()" list="/" (retried)="fan.reload()" />
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../../framework/views/record-page.scss',
  styles: `
    .sliders {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 400px), 1fr));
      gap: var(--gap);
    }
    .sliders .card {
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 4px;
    }
  `,
})
export class FansComponent {
  readonly id = input.required<string>();
  readonly #profiles = inject(MyProfileService);
  readonly #names = inject(LookupNames);
  readonly #texts = inject(TextForms);
  readonly #logger = inject(LoggerService);

  /**
   * Taken from the snapshot once, when the component is built; later changes of the query
   * parameters don't reach the header.
   */
  protected readonly query = menuQueryOf(inject(ActivatedRoute).snapshot.queryParams);
  /**
   * Asked once at creation. Without this right the videos component isn't created, so its request
   * isn't sent either.
   */
  protected readonly hasLibrary = inject(RightsService).can('DIGITAL_ASEETS', 'VIEW');
  protected readonly fan = resource({
    params: this.id,
    // The page title can be set only after the read, because it is made of the fan's last and
    // first name.
    loader: async ({ params: id }) => {
      try {
        const fan = await this.#profiles.get(id);
        this.#texts.setCurrentPageTitle(`${fan.l_name}, ${fan.f_name}`, id);
        return fan;
      } catch (error) {
        this.#logger.setLoggerError('FansComponent', 'getRecordById', error);
        // Thrown again so that the resource ends in its error state; swallowing it would leave the
        // template on the skeleton instead of the failure notice.
        throw error;
      }
    },
  });
  /**
   * The header is drawn in every state of the read, so hasValue() is asked before value(), which
   * throws after a failure. Until there is a fan, the general page name stands in.
   */
  protected readonly titles = computed((): PageTitleItem[] => [
    this.fan.hasValue() ? { value: this.#texts.changeUserNameFormat(this.fan.value()) } : { key: 'FANS.PAGE' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ]);
  /**
   * The template reads this only once the fan has a value.
   */
  protected readonly homeTown = computed(() => {
    // A missing or empty address list gives undefined at index 0, and then the home town is taken.
    const first = this.fan.value()?.address?.[0] ?? this.fan.value()?.home_town;
    // Empty parts are dropped before joining, so a city without a country is shown without a
    // trailing comma.
    return [first?.city, this.#names.lookupLanguageTranslations(first?.country?.lookup_id)].filter(Boolean).join(', ');
  });
}
