/*
 * Maps the sections of a profile to functions that import their components, so the code of a
 * section is fetched when its function is called and not at startup.
 */
import type { ProfileLists } from './core/users/profile-lists.ts';

/** One entry for each section of a profile; its component takes a `ProfileListData` as `data`. */
export const profileLists: ProfileLists = {
  GROUPS: () => import('./social/groups/profile-groups.component.ts').then((file) => file.ProfileGroupsComponent),
  POSTS: () => import('./social/posts/feed/posts-list.component.ts').then((file) => file.PostsListComponent),
  // The same component as for `POSTS`, so a change to it affects both sections.
  DRAFTS: () => import('./social/posts/feed/posts-list.component.ts').then((file) => file.PostsListComponent),
  POLLS: () => import('./engagement/polls/polls-list.component.ts').then((file) => file.PollsListComponent),
  SURVEYS: () => import('./engagement/surveys/surveys-list.component.ts').then((file) => file.SurveysListComponent),
  EVENTS: () => import('./events/profile/profile-events.component.ts').then((file) => file.ProfileEventsComponent),
  // Here the exported class is `ProjectListComponent`, which does not follow the file's name as
  // its neighbours do.
  PROJECTS: () =>
    import('./commerce/donations/profile-projects.component.ts').then((file) => file.ProjectListComponent),
  EVENT_REGISTRATIONS: () =>
    import('./events/profile/profile-registrations.component.ts').then((file) => file.ProfileRegistrationsComponent),
};
