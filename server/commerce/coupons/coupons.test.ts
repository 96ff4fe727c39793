import { expect, it } from 'vitest';
import {
  couponPicture,
  PUBLISHED_KEYS,
  type Coupon,
  type PublishedCoupon,
} from '../../../domain/commerce/coupons/coupon.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member] = await Promise.all([server.signIn('ridge.admin'), server.signIn('ridge.member')]);
const published = () => member.get<PublishedCoupon[]>('/assets/enterprises/1/coupons/coupons.json');
const add = (more: object) =>
  admin.ask('POST', 'coupons', {
    coupon_name: 'Free cocoa',
    coupon_code: 'COCOA',
    description: 'At the fair',
    is_display_html: false,
    start_datetime: '2020-01-01T08:00:00.000Z',
    end_datetime: '2199-01-01T08:00:00.000Z',
    ...more,
  });

it('refuses an empty period, a discount of nothing, one of more than the price, and half an item', async () => {
  const { rows } = await admin.list<Coupon>('coupons?type=list&is_display_html=true');
  const { coupon_type, discount_type } = rows.find((one) => one.discount_type?.lookup_name === 'PERCENTAGE')!;
  const freeItem = rows.find((one) => one.discount_type?.lookup_name === 'FREE_ITEM')!;
  const withItems = { is_display_html: true, coupon_type, discount_type: freeItem.discount_type };
  const withDiscount = { is_display_html: true, coupon_type, discount_type };
  for (const [more, status] of [
    [{ end_datetime: '2020-01-01T08:00:00.000Z' }, 400],
    [{ ...withDiscount, discount: '0' }, 400],
    [{ ...withDiscount, discount: 100.5 }, 400],
    [{ ...withItems, discount: 99_999_999 }, 400],
    [{ ...withItems, discount: 1.5 }, 400],
    [{ is_display_html: true, discount: 5 }, 400],
  ] as const)
    expect((await add(more)).status).toBe(status);
  expect((await add({ ...withDiscount, discount: '5' })).body).toMatchObject({ discount: 5 });
});

it('publishes, and shows members, only what is on offer', async () => {
  const { _id } = (await add({})).body as Coupon;
  const ended = (await add({ end_datetime: '2020-02-01T08:00:00.000Z' })).body as Coupon;
  const entries = await published();
  expect(Object.keys(entries.find((one) => one._id === _id)!).sort()).toEqual(PUBLISHED_KEYS.toSorted());
  expect(entries.find((one) => one.coupon_barcode_image)!.coupon_image_file_path).toContain('coupons');
  await admin.ask('PATCH', `coupons/${_id}`, { is_enabled: false });
  for (const id of [_id, ended._id]) {
    expect((await published()).map((one) => one._id)).not.toContain(id);
    expect((await member.ask('GET', `coupons/${id}`)).status).toBe(404);
  }
});

it("gives a member's device the file and all its pictures to copy", async () => {
  const { files, media } = await member.get<{ files: string[]; media: Record<string, string[]> }>(
    'syncedfiles?page=COUPONS&enterprise.enterprise_id=1',
  );
  const pictures = (await published()).flatMap((entry) => couponPicture(entry) ?? []);
  expect([files, pictures.length]).toEqual([['assets/enterprises/1/coupons/coupons.json'], 3]);
  for (const { folder, name } of pictures) expect(media[folder]).toContain(name);
});

it('offers members nothing while the savings are switched off', async () => {
  const offered = async () => (await member.list<Coupon>('coupons?type=list')).rows.length;
  expect(await offered()).toBeGreaterThan(0);
  await admin.put(`modulesettings/${pageIdOf('SAVINGS')}`, { actions: [{ field: 'view', is_enabled: false }] });
  expect(await offered()).toBe(0);
});
