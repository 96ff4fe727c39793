/*
 * Lists the addresses of surveys, polls, FAQs, feedback and fun facts. Short addresses redirect to
 * a list, recordRoutes supplies the routes of a kind, and pageRoute adds single pages or further
 * addresses for a page. The router takes the first match, so moving an entry can change which page
 * opens.
 */
import type { Routes } from '@angular/router';
import { pageRoute, recordRoutes } from '../framework/kinds/record-routes.ts';
import { ownList } from './consultations/consultation-list.ts';
import { faqs } from './faqs/faqs.ts';
import { feedbacks } from './feedback/feedback.ts';
import { funFacts, funFactsOfEnterprise } from './fun-facts/fun-facts.ts';
import { polls } from './polls/polls.ts';
import { surveyDeletion, surveyResults, surveys } from './surveys/surveys.ts';

/**
 * Makes one redirect for each path given. The full match matters: by prefix, "polls" would also
 * catch "polls/polls/list" and the list could not be reached.
 */
const toList = (list: string, ...paths: string[]): Routes =>
  paths.map((path) => ({ path, pathMatch: 'full', redirectTo: list }));

export default [
  ...toList('surveys/surveys/list', 'surveys', 'surveys/surveys'),
  ...recordRoutes(surveys),
  pageRoute(surveys, 'create', '/surveys/surveys/create'),
  pageRoute(surveys, 'view', '/surveys/surveys/:id/mobileview'),
  pageRoute(surveyResults, 'view', '/surveys/surveys/:id/results'),
  pageRoute(surveyDeletion, 'view', '/surveys/surveys/:id/delete'),
  pageRoute(ownList(surveys, 'SURVEYS.MINE'), 'list', '/surveys/surveys/mylist'),

  ...toList('polls/polls/list', 'polls', 'polls/polls'),
  ...recordRoutes(polls),
  pageRoute(polls, 'view', '/polls/polls/:id/mobileview'),
  pageRoute(polls, 'view', '/polls/polls/:id/pollactivity-consolidated-view'),
  pageRoute(ownList(polls, 'POLL.MINE'), 'list', '/polls/polls/mylist'),

  ...toList('faqs/list', 'faqs'),
  ...recordRoutes(faqs),

  ...toList('feedback/list', 'feedback'),
  ...recordRoutes(feedbacks),

  // A new fun fact is made for the enterprise in its address.
  pageRoute(funFactsOfEnterprise, 'create'),
  pageRoute(funFactsOfEnterprise, 'list'),
  pageRoute(funFacts, 'list'),
  pageRoute(funFacts, 'edit'),
  pageRoute(funFacts, 'view'),
] satisfies Routes;
