import { expect, it } from 'vitest';
import { enterpriseIn, linkInto } from './enterprise-links.ts';

it.each([
  ['/polls/polls/5/mobileview', 3, '/polls/polls/5/mobileview?enterprise=3'],
  ['/events/events/list?tab=1', 3, '/events/events/list?tab=1&enterprise=3'],
  ['/call/a%2Fb', 0, '/call/a%2Fb'],
])('names the enterprise in %s, and finds it again', (page, id, link) => {
  expect(linkInto(id, page)).toBe(link);
  expect(enterpriseIn(link)).toEqual(id ? { enterpriseId: id, page } : { page });
});

it('takes other words for no enterprise', () => {
  expect(enterpriseIn('/login?enterprise=any')).toEqual({ page: '/login?enterprise=any' });
});
