import { afterEach, expect, it, vi } from 'vitest';
import { TextForms } from './text-forms.ts';

afterEach(() => vi.restoreAllMocks());

it.each([
  ['Android', '-18.5,73.8', /^https:.*\/maps\/search\/\?api=1&query=-18\.5%2C73\.8$/, '_blank'],
  ['Windows', '#4 Elm & Oak,Pune', /\/maps\/search\/\?api=1&query=%234%20Elm%20%26%20Oak%2CPune$/, '_system'],
  ['iPad', '18.5,73.8', /^maps:.*\?q=18\.5%2C73\.8$/, '_self'],
])('opens the maps application of %s for %s', (device, place, url, target) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device);
  expect(new TextForms().getLocationMapUrl(place)).toEqual([expect.stringMatching(url), target]);
});
