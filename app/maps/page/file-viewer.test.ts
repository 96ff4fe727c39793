/*
 * Checks which address a file is shown from, that a map link goes to the app instead of a popup,
 * and which requests carry the token. Each test starts with fresh storage, a fresh page and a new
 * map, while one fetch mock is shared by them all.
 */
import L from 'leaflet';
import { beforeEach, expect, it, vi } from 'vitest';
import { viewfile } from './file-viewer.ts';
import { page } from './page-state.ts';
import { request } from './requests.ts';

const API = 'https://api.example.org/';
/**
 * Only addresses with "packaged" in them exist here, which decides the HEAD request made when api
 * is local.
 */
const fetched = vi.fn(async (url: string, _init?: RequestInit) => ({ ok: url.includes('packaged') }));
const shown = () => document.querySelector('iframe')?.src;

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  localStorage.clear();
  Object.assign(localStorage, { apiendpoint: API, token: 'secret' });
  document.body.innerHTML = '<div id="map"></div><div id="filePopupId" hidden><img id="fileImageId" hidden></div>';
  page.map = L.map('map').setView([0, 0], 1);
});

it.each([
  ['', 'files/a.png', `${API}files/a.png`],
  ['', 'https://other.example.org/a.png', 'https://other.example.org/a.png'],
  ['local', '/packaged/a.png', `${location.origin}/packaged/a.png`],
  ['local', 'files/a.png', `${API}files/a.png`],
  ['local', 'javascript:a.png', `${API}javascript:a.png`],
])('with api "%s" shows %s', async (api, path, address) => {
  localStorage['mapURL'] = `?api=${api}`;
  await viewfile(path, 'A picture');
  // The image is found only if neither it nor its wrapper is hidden, so this also checks that the
  // wrapper was revealed.
  expect([shown(), document.querySelector<HTMLImageElement>(':not([hidden]) > img:not([hidden])')?.src]).toEqual([
    address,
    address,
  ]);
});

it('hands a map link to the app', async () => {
  const told = vi.fn();
  addEventListener('custom-event', told);
  await viewfile('https://www.google.com/maps/@1,2', '');
  expect([told.mock.calls.length, localStorage['panorama'], shown()]).toEqual([1, 'panorama', undefined]);
});

it('sends the token to our server only', async () => {
  // The shared mock still holds the calls of the earlier tests.
  fetched.mockClear();
  // The second host merely begins with our server's name, so it must get no token.
  for (const url of [`${API}a`, 'https://api.example.org.evil.org/a']) await request(url);
  expect(fetched.mock.calls.map(([, init]) => init?.headers)).toEqual([{ token: 'secret' }, {}]);
});
