import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { mayOpenProfile } from '../../../domain/admin/users/managing-people.ts';
import type { PostPerson, PostTag } from '../../../domain/social/posts/post.ts';
import { sportsIndex, type SportPaths, type SportRecord } from '../../../domain/sports/teams/sports-index.ts';
import { enterpriseFolder, PublishedFiles } from '../../core/configuration/published-files.ts';
import { ActionSheet } from '../../core/dialogs/action-sheet.ts';
import { LoggerService } from '../../core/logger.ts';
import { MenuNavigation } from '../../core/navigation/menu-navigation.ts';
import { PostReader } from './post-reader.ts';

type Sport = SportRecord & { NAME: string; pathsJson?: SportPaths };

const profileOf = (given: PostTag | PostPerson): Partial<PostPerson> =>
  ('tagged_user_profile_id' in given && given.tagged_user_profile_id) || given;

/** Opens the page of someone whom a post names: an athlete's own view where there is one, else the profile. */
@Injectable({ providedIn: 'root' })
export class PostPeople {
  readonly #router = inject(Router);
  readonly #menus = inject(MenuNavigation);
  readonly #files = inject(PublishedFiles);
  readonly #sheet = inject(ActionSheet);
  readonly #reader = inject(PostReader);
  readonly #logger = inject(LoggerService);

  opens(given: PostTag | Partial<PostPerson> | undefined): boolean {
    const profile = given && profileOf(given as PostPerson);
    return !!profile && (profile.user_profile_id === this.#reader.me || mayOpenProfile(this.#reader.role, profile));
  }

  /** From the feed and the list of tagged people. */
  async toProfile(given: PostTag | PostPerson): Promise<void> {
    const profile = profileOf(given);
    const [first] = await this.#sportsOf(profile);
    await this.#open(profile, first && `/playerview/view/${profile.user_profile_id}/${first.sport.sport_name}`);
  }

  /** From a post's own page: the view for the person's type in their sport, which is asked for when they have several. */
  async toSportView(given: PostTag | PostPerson): Promise<void> {
    const profile = profileOf(given);
    const type = profile.user_types?.at(-1)?.user_type_display_name?.toLowerCase() as keyof SportPaths;
    const views = (await this.#sportsOf(profile))
      .map((sport) => ({ text: sport?.NAME ?? '', prefix: sport?.pathsJson?.[type] }))
      .map(({ text, prefix }) => ({ text, url: prefix && `/${prefix}view/${profile.user_profile_id}` }));
    const offered = views.filter(({ url }) => url && this.#menus.leads(url));
    if (!views[0]?.url || offered.length < 2) return this.#open(profile, views[0]?.url);
    await this.#sheet.present(
      offered
        .toSorted((a, b) => a.text.localeCompare(b.text))
        .map(({ text, url }) => ({ text, handler: () => this.#open(profile, url) })),
    );
  }

  async toDetails(profileId: number): Promise<void> {
    const page = profileId === this.#reader.me ? '/myprofile' : '/users/users';
    await this.#router.navigate([page, profileId, 'view']);
  }

  async #open(profile: Partial<PostPerson>, url: string | undefined): Promise<void> {
    if (!this.opens(profile)) return;
    await (url && this.#menus.leads(url) ? this.#router.navigateByUrl(url) : this.toDetails(profile.user_profile_id!));
  }

  /** In the person's order; undefined for one that the enterprise doesn't play. */
  async #sportsOf({ sports = [] }: Partial<PostPerson>): Promise<(Sport | undefined)[]> {
    if (!sports.length) return [];
    try {
      const folder = `${enterpriseFolder(this.#reader.enterpriseId)}sports/`;
      const index = sportsIndex(await this.#files.getDynamicJsonByPath<Sport[]>(folder, 'sports.json'));
      return sports.map(({ sport_id }) => index[sport_id]);
    } catch (error) {
      this.#logger.setLoggerError('PostPeople', 'toProfile', error);
      return [];
    }
  }
}
