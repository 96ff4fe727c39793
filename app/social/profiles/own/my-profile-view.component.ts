/*
 * Shows a person's profile with the sections of activity that their enterprise has enabled and the
 * viewer may see. Data arrives in two stages: the id leads to the profile, and the profile's
 * enterprise leads to the layout, which holds the sections, the sports and whether there is a
 * branded page. What is shown is then computed from both, together with the viewer's rights and
 * session. Changes to drafts and a new entry to the page repeat the first stage only, unless the
 * enterprise differs.
 */
import { Component, computed, inject, input, linkedSignal, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { MatExpansionModule } from '@angular/material/expansion';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { merge } from 'rxjs';
import type { AddressEntry } from '../../../../domain/admin/tenants/enterprise.ts';
import { beginsWithPeople } from '../../../../domain/admin/users/managing-people.ts';
import type { ShownProfile } from '../../../../domain/admin/users/user-profile.ts';
import { registrationKindsEnum } from '../../../../domain/constants/vocabulary.ts';
import { enabledSections, hasBrandedPage } from '../../../../domain/social/profiles/profile-sections.ts';
import { Analytics } from '../../../core/analytics.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import { LoggerService } from '../../../core/logger.ts';
import { ChatOpener } from '../../../core/navigation/chat-opener.ts';
import type { KeptPage } from '../../../core/navigation/route-reuse.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { RightsService } from '../../../core/rights/rights-service.ts';
import { session } from '../../../core/session/session.ts';
import { MyProfileService } from '../../../core/users/my-profile-service.ts';
import { PROFILE_LISTS } from '../../../core/users/profile-lists.ts';
import { phoneText } from '../../../framework/blocks/phone-text.ts';
import { PageheaderComponent } from '../../../framework/header/page-header.component.ts';
import { menuQueryOf } from '../../../framework/kinds/page-context.ts';
import { RecordUnreadComponent } from '../../../framework/views/record-unread.component.ts';
import { EnterpriseSports } from '../enterprise-sports.ts';
import { PersonCardComponent } from '../person-card.component.ts';
import { PostListService } from '../../posts/post-list-service.ts';
import { PostService } from '../../posts/post-service.ts';
import { ActivityGoalsComponent } from './activity-goals.component.ts';
import { ModulePages } from './module-pages.ts';
import { ProfileSectionComponent } from './profile-section.component.ts';
import { userTypeText } from '../../../../domain/admin/users/user-type.ts';

/**
 * Leaves out empty and missing texts, so that joined('A', undefined, 'B') gives 'A, B'.
 */
const joined = (...texts: readonly (string | undefined)[]) => texts.filter(Boolean).join(', ');

/** A person's profile and activity. Other people's shows what the server tells of them, and offers no changes. */
@Component({
  selector: 'app-my-profile-view',
  imports: [
    ActivityGoalsComponent,
    MatButtonModule,
    MatExpansionModule,
    PageheaderComponent,
    PersonCardComponent,
    ProfileSectionComponent,
    RecordUnreadComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './my-profile-view.component.html',
  styleUrls: [
    './profile-section.scss',
    '../../../framework/views/record-page.scss',
    './my-profile-view.component.scss',
  ],
})
export class MyProfileViewComponent implements KeptPage {
  readonly id = input.required<string>();
  readonly #profiles = inject(MyProfileService);
  readonly #pages = inject(ModulePages);
  readonly #sports = inject(EnterpriseSports);
  readonly #lists = inject(PROFILE_LISTS);
  readonly #rights = inject(RightsService);
  readonly #names = inject(LookupNames);
  readonly #router = inject(Router);
  readonly #notices = inject(UiUtilsService);
  readonly #logger = inject(LoggerService);
  protected readonly chats = inject(ChatOpener);

  protected readonly query = menuQueryOf(inject(ActivatedRoute).snapshot.queryParams);
  /**
   * The id from the route is a string while the session's is compared as a number, hence the
   * conversion.
   */
  protected readonly isOwn = computed(() => Number(this.id()) === session.me);
  /**
   * The right to edit counts for one's own profile only; it gives nobody a way to edit another
   * person's here.
   */
  protected readonly mayEdit = computed(() => this.isOwn() && this.#rights.can('MY_PROFILE', 'EDIT'));
  protected readonly read = resource({
    params: this.id,
    loader: ({ params: id }) => this.#logged('getRecordById', this.#profiles.get(id)),
  });
  /** What was read last stays when a later read fails. */
  protected readonly profile = linkedSignal<ShownProfile | undefined, ShownProfile | undefined>({
    // Undefined while a first read is under way and after a failure, when value() itself would
    // throw.
    source: () => (this.read.hasValue() ? this.read.value() : undefined),
    // A fresh profile wins; otherwise the previous one is kept, so the page doesn't go blank when
    // a reload fails.
    computation: (fresh, previous) => fresh ?? previous?.value,
  });
  /**
   * A value of its own, so that a reloaded profile with the same enterprise doesn't set off
   * another read of the layout. While it is undefined the layout isn't read at all.
   */
  readonly #enterpriseId = computed(() => this.profile()?.enterprise.enterprise_id);
  protected readonly layout = resource({
    params: this.#enterpriseId,
    loader: async ({ params: enterpriseId }) => {
      // The three requests don't depend on each other and run side by side. If the configurations
      // or the modules fail, the whole layout fails; the sports come back empty instead.
      const [{ rows }, modules, sports] = await Promise.all([
        this.#logged(
          'viewProfileviewconfigurations',
          this.#profiles.viewProfileviewconfigurations(enterpriseId, this.id()),
        ),
        this.#logged('getModuleSettingsList', this.#pages.getModuleSettingsList(enterpriseId)),
        this.#sports.getUserSportslist(enterpriseId),
      ]);
      // Only enabled pages count for the branded page, whereas enabledSections gets the full list
      // of modules.
      const isBranded = hasBrandedPage(modules.filter(({ is_enabled }) => is_enabled));
      // The sports are dropped when there is no branded page, so the filter further down then
      // finds none.
      return { sections: enabledSections(rows, modules), isBranded, sports: isBranded ? sports : [] };
    },
  });
  readonly #texts = inject(TranslateService);
  readonly #layout = computed(() => (this.layout.hasValue() ? this.layout.value() : undefined));

  /**
   * A section has to pass three tests: there is a list for its key, or it is DONATIONS, which is
   * let through without one; it is the viewer's own profile or the section isn't private; and the
   * viewer may view its page. Until the layout is there, the result is empty.
   */
  protected readonly sections = computed(() =>
    (this.#layout()?.sections ?? []).filter(
      ({ key, page, isPrivate }) =>
        (key in this.#lists || key === 'DONATIONS') && (this.isOwn() || !isPrivate) && this.#rights.can(page, 'VIEW'),
    ),
  );
  /**
   * The enterprise's sports that this person has chosen. ID is matched with the sport_id in the
   * profile, so a sport that the enterprise no longer offers isn't shown.
   */
  protected readonly sports = computed(() =>
    (this.#layout()?.sports ?? []).filter(({ ID }) => this.profile()?.sports?.some(({ sport_id }) => sport_id === ID)),
  );
  /**
   * Must be read only when there is a profile, as taking undefined apart would throw.
   */
  protected readonly standing = computed(() => {
    const { user_types = [], user_role, enterprise } = this.profile()!;
    const types = joined(
      ...user_types.map(({ user_type_display_name: name }) =>
        userTypeText(name ?? '', (key) => this.#texts.instant(key) as string),
      ),
    );
    // The role steps in when no type yields a text. Types told as 'A' and 'B' in an enterprise 'E'
    // give 'A, B · E'.
    return [types || this.#names.lookupLanguageTranslations(user_role.lookup_id), enterprise.enterprise_name].join(
      ' · ',
    );
  });
  /**
   * False until the layout has been read, so a link that depends on it can appear late but not too
   * early.
   */
  protected readonly hasFanPage = computed(
    () =>
      !!this.#layout()?.isBranded &&
      this.#rights.can('FANS', 'VIEW') &&
      !!this.profile()?.user_types?.some(({ user_type_name }) => user_type_name === registrationKindsEnum.FAN),
  );
  /** Conversations begin within an enterprise, between people who both use the app. */
  protected readonly mayWrite = computed(() => {
    // Needs a profile, like standing. All six conditions have to hold: three are about the
    // viewer's access and role, the others about the person, who must be somebody else, active and
    // in the enterprise that is selected now.
    const { status, enterprise } = this.profile()!;
    return (
      !this.isOwn() &&
      !this.#rights.validateAccess() &&
      beginsWithPeople(session.role) &&
      this.#rights.can('MESSAGES', 'VIEW') &&
      status.lookup_name === 'ACTIVE' &&
      enterprise.enterprise_id === session.selectedEnterpriseId
    );
  });
  protected readonly addresses = computed(() => (this.profile()?.address ?? []).map((one) => this.#linesOf(one)));

  constructor() {
    inject(Analytics).trackView('USERSPROFILE_VIEW');
    // Either stream means that the drafts have changed, and so the profile is read anew.
    // takeUntilDestroyed without an argument works only in an injection context, so this has to
    // stay in the constructor; it ends the subscription along with the component.
    merge(inject(PostService).updateDraftCount, inject(PostListService).postDraftCount)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.read.reload());
  }

  entered(): void {
    // The profile stays in view during the reload. A call while the first read is still running
    // does nothing, so no second request is made then.
    this.read.reload();
  }

  /** The full lists are those of the enterprise that the person is signed in to. */
  protected routingClick(path: string): void {
    if (session.selectedEnterpriseId === session.enterpriseId) void this.#router.navigateByUrl(path);
    else this.#notices.displayWarningMessage('COMMON_VALIDATION_MESSAGES.VALID_ENTERPRISE_IS_NOT_VALID');
  }

  #linesOf(address: AddressEntry) {
    const country = this.#names.lookupLanguageTranslations(address.country?.lookup_id);
    // One line each for the street, the place, the mail address and the phone. Lines that turn out
    // empty are removed below, so an address with just a city takes a single line.
    const lines = [
      joined(address.address_line1, address.address_line2),
      joined(address.city, address.state?.state_name, country, address.ZIP),
      address.email,
      phoneText(address.phone_country_code, address.phone),
    ];
    return { label: address.address_label, isPrimary: address.primary, lines: lines.filter(Boolean) };
  }

  /**
   * Puts an operation's name to a failure in the log and passes the failure on, so that the
   * resource that waits for it still enters its error state.
   */
  #logged<Reply>(operation: string, request: Promise<Reply>): Promise<Reply> {
    return request.catch((error: unknown) => {
      this.#logger.setLoggerError('MyProfileViewComponent', operation, error);
      throw error;
    });
  }
}
