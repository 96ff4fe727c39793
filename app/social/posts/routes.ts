import { inject } from '@angular/core';
import { Router, type CanActivateFn, type Route, type Routes } from '@angular/router';
import { RightsService } from '../../core/rights/rights-service.ts';
import { needsRight } from '../../framework/kinds/may-open.ts';
import { PostsListComponent } from './feed/posts-list.component.ts';
import { PostFormComponent } from './form/post-form.component.ts';
import { PostViewComponent } from './view/post-view.component.ts';

/** The feed is the home of last resort, so someone without it goes to the enterprise's own home page. */
const mayRead: CanActivateFn = () => inject(RightsService).can('POST', 'VIEW') || inject(Router).parseUrl('/home/home');

const feed = (path: string, mode: string): Route => ({
  path,
  component: PostsListComponent,
  canActivate: [mayRead],
  data: { mode, keep: true },
});
const view = { component: PostViewComponent, canActivate: [mayRead] };

// None of these pages is loaded later than the feed: one must be able to write a post after losing the connection.
export default [
  { path: 'posts', pathMatch: 'full', redirectTo: 'posts/posts/list' },
  feed('posts/posts/list', 'all'),
  feed('posts/mylist', 'own'),
  feed('posts/mydraft', 'drafts'),
  { path: 'posts/create', component: PostFormComponent, canActivate: [needsRight('POST', 'CREATE')] },
  { path: 'posts/:id/post-edit', component: PostFormComponent, canActivate: [needsRight('POST', 'EDIT')] },
  { path: 'posts/:id/view', ...view },
  { path: 'posts/:id/view/true', ...view, data: { commB: 'true' } },
] satisfies Routes;
