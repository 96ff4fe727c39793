/*
 * Checks PeopleSelection on bare ids: how many ticks it accepts, and that it compares ids rather
 * than objects.
 */
import { expect, it } from 'vitest';
import { PeopleSelection } from './people-selection.ts';

const six = [1, 2, 3, 4, 5, 6].map((user_id) => ({ user_id }));

it.each([
  ['coordinators', '', 5],
  ['tagged people', 'post', 6],
])('limits %s', (_mode, post, most) => {
  // Three are ticked beforehand and three more are tried. With '' the toggle of person 6 is
  // refused, which leaves five.
  const selection = new PeopleSelection({ post, test: six.slice(0, 3) });
  for (const person of six.slice(3)) selection.toggle(person);
  expect(selection.result()).toEqual(six.slice(0, most));
});

it('knows a person who is read again by id, and offers an invitation only with somebody in it', () => {
  const selection = new PeopleSelection({ test: 'Event', 0: { event_id: 7, enterprise_id: 1 } });
  selection.toggle({ user_id: 3 });
  expect(selection.result()).toEqual({ event_id: 7, enterprise_id: 1, members: [3] });
  selection.toggle({ user_id: 3 });
  // Touched but empty: enough for other choices, not for an invitation.
  expect(selection.showButton()).toBe(false);
});
