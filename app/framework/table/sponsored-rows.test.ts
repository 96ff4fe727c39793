/*
 * Checks where banners go between rows, which of them run today, and when none may be asked for.
 * The row logic runs against faked files, settings, collections and analytics, so that each test
 * decides what is published and can read back the queries and views. Dates are relative to the
 * current time, which keeps the cases valid on any day.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { Analytics } from '../../core/analytics.ts';
import { ConfigurationService } from '../../core/configuration/configuration-service.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { ListRow } from './list-row.ts';
import { bannerPlaces, SponsoredRows } from './sponsored-rows.ts';

// Fifty rows at 15 a page make four pages, so places follow the first three, and 50 is added
// because all rows are there. With 0 rows the computed length is -1, which Array.from treats as 0.
test.each([
  [50, 15, true, [15, 30, 45, 50]],
  [30, 15, false, [15]],
  [15, 15, false, []],
  [15, 15, true, [15]],
  [36, 12, false, [12, 24]],
  [0, 15, true, []],
])('behind which of %d rows, %d a page, banners stand (all there: %s)', (shown, size, isComplete, places) => {
  expect(bannerPlaces(shown, size, isComplete)).toEqual(places);
});

const DAY = 86_400_000;
const day = (offset: number) => new Date(Date.now() + offset * DAY).toISOString();
const banner = (_id: number) => ({
  _id,
  banner_name: `B${_id}`,
  banner_media_file_path: 'a',
  banner_media_file_name: 'b.svg',
});
const slot = (banner_id: number | object, from: number, to: number) => ({
  banner_id,
  start_date: day(from),
  end_date: day(to),
});

/** A page open to advertising, whose list shows the campaigns 8 and 9. */
function startWith(slots: object[], page_configurations: object = { display_advertisements: true }) {
  // Both arrays fill up while the fakes are called, so they are to be compared only after the
  // calls under test.
  const asked: unknown[] = [];
  const viewed: string[] = [];
  const files = {
    getDynamicJson: async () => ({ SOCIAL: [{ module: { page_id: 4, page_name: 'GROUPS' }, page_configurations }] }),
    getDynamicJsonByPath: async (_folder: string, name: string) =>
      name === 'sponsor_banners.json'
        ? [banner(1), banner(2), banner(3)]
        : [
            {
              page: { page_id: 4, page_name: 'GROUPS' },
              positions: [{ position: 'LIST', campaigns: [{ campaign_id: 8 }, { campaign_id: 9 }] }],
            },
          ],
  };
  // A fresh injector gives each call a new SponsoredRows, without the position and entries of an
  // earlier test.
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    providers: [
      SponsoredRows,
      { provide: PublishedFiles, useValue: files },
      {
        provide: ConfigurationService,
        useValue: { getAllPagesFromModuleManagerJSON: async (pages: object) => Object.values(pages).flat() },
      },
      {
        provide: Collections,
        useValue: {
          // The empty second record stands for a campaign without banner details, which loading
          // has to cope with.
          of: () => ({
            list: async (query: unknown) => (asked.push(query), { rows: [{ banner_details: slots }, {}] }),
          }),
        },
      },
      { provide: Analytics, useValue: { trackView: (view: string) => viewed.push(view) } },
    ],
  });
  return { sponsored: TestBed.inject(SponsoredRows), asked, viewed };
}

test('only what runs today is shown, in turn, and each showing is counted once', async () => {
  // Only banners 1 and 3 remain: the first slot ends today and still counts, the second starts
  // tomorrow, the fourth ended yesterday, and no published banner has the id 7. The third holds
  // its id inside an object.
  const slots = [slot(1, -9, 0), slot(2, 1, 9), slot({ _id: 3 }, 0, 0), slot(1, -9, -1), slot(7, -1, 1)];
  const { sponsored, asked, viewed } = startWith(slots);
  await sponsored.load('GROUPS', false);
  // The filter travels as a JSON string inside the query, so stringifying the query escapes its
  // quotes; the second stringify here does the same to the expected text.
  expect(JSON.stringify(asked)).toContain(JSON.stringify(JSON.stringify({ _id: [8, 9] })));
  const rows = Array.from({ length: 50 }, (_, i): ListRow => ({ _id: i }));
  expect(sponsored.place(rows, [15, 30], 15)).toBe(true);
  expect(sponsored.place(rows, [15, 30, 45, 50], 15)).toBe(true);
  expect(sponsored.place(rows, [15, 30, 45, 50], 15)).toBe(false);
  // Pages choose the banner: row 45 ends page 3, and index 2 modulo 2 entries gives the first
  // again; row 50 is on page 4 and gets the second.
  expect(rows.filter(({ ads }) => ads).map(({ _id, ads }) => [_id + 1, ads!.banner_id])).toEqual([
    [15, 1],
    [30, 3],
    [45, 1],
    [50, 3],
  ]);
  expect(viewed).toEqual(['AdvtView - 1 - B1', 'AdvtView - 3 - B3', 'AdvtView - 1 - B1', 'AdvtView - 3 - B3']);
});

// Undefined selects the default configuration, which is open to advertising, so the last two cases
// fail on the position and the page instead.
test.each([
  ['a page that is not open', {}, 'GROUPS', false],
  ['a page without a position for cards', undefined, 'GROUPS', true],
  ['an unknown page', undefined, 'EVENTS', false],
])('%s shows no banners and asks for none', async (_what, configurations, page, isGrid) => {
  const { sponsored, asked } = startWith([slot(1, -1, 1)], configurations);
  await sponsored.load(page, isGrid);
  expect([sponsored.hasBanners(), asked]).toEqual([false, []]);
});
