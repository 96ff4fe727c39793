/*
 * Puts a bar with a text button, an image button and a plain link on a map, and checks colours,
 * calls and content as the selection and the fields change.
 */
import L from 'leaflet';
import { expect, it, vi } from 'vitest';
import { functionButtons } from './function-buttons.ts';

const colours = { bgColor: 'white', fontColor: 'black', highColor: 'red', color: 'yellow' };

it('moves the selection on a click, and silently on a highlight', () => {
  const [callback, clicked] = [vi.fn(), vi.fn()];
  const bar = functionButtons([
    { content: 'G', position: 'bottomleft', ...colours },
    { content: 'plan.png', bgPos: [3, 4], callback, ...colours },
    { alt: 'Help', href: '#help' },
  ]).on('clicked', clicked);
  // Chosen before the bar is added, because the links are first painted when the map asks for
  // them.
  bar.setSelectedButton(0);
  bar.addTo(L.map(document.createElement('div')));
  const [text, image, link] = bar.getContainer()!.querySelectorAll('a');
  const backgrounds = () => [text, image].map((one) => one.style.backgroundColor);
  expect([bar.getPosition(), ...backgrounds()]).toEqual(['bottomleft', 'red', 'white']);
  expect([image.style.width, image.style.backgroundPosition]).toEqual(['26px', '-3px -4px']);

  // Clicking the selected image again still tells both the callback and the listener. The link has
  // no handler of the bar, so it adds no call.
  for (const one of [image, image, link]) one.click();
  expect(backgrounds()).toEqual(['white', 'red']);
  // There is no button 7: the old selection loses its colours and nothing else gains them.
  bar.highlightButton(7);
  expect(backgrounds()).toEqual(['white', 'white']);
  expect([callback.mock.calls.length, clicked.mock.calls]).toEqual([2, [[{ idx: 1 }], [{ idx: 1 }]]]);

  bar.setContent('Ground');
  bar.setTitle(9, 'Beyond the last');
  expect([text.textContent, link.textContent, link.target]).toEqual(['Ground', 'Help', 'funcbtn']);
});
