import { configOption } from '../../../domain/admin/config/config-option.ts';
import {
  DEMO_STORE,
  STORE_OPTION,
  STORE_PAGES,
  type StoreSettings,
} from '../../../domain/commerce/store/store-settings.ts';
import { escapeMarkup } from '../../../domain/records/phone-list-lines.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { PageReply, route } from '../../engine/http/route.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { storeCustomer } from './store-sign-in.ts';

const cards = (entries: Readonly<Record<string, string>>) =>
  `<ul>${Object.entries(entries)
    .map(([name, detail]) => `<li><strong>${name}</strong>${detail}</li>`)
    .join('')}</ul>`;

const CONTENTS: Readonly<Record<string, readonly [title: string, body: string]>> = {
  CATALOG: [
    'Catalogue',
    cards({ 'Hooded sweater': '34.00', 'Team scarf': '14.00', 'Water bottle': '9.50', 'Canvas bag': '7.00' }),
  ],
  yourorders: ['Your orders', '<p>You have not ordered anything yet.</p>'],
  shippingpolicy: ['Shipping', '<p>Orders wait at the front office two working days after they are placed.</p>'],
  privacypolicy: ['Privacy', '<p>The store learns your name and e-mail address, and keeps neither.</p>'],
  returnpolicy: ['Returns', '<p>Bring unworn things back within thirty days.</p>'],
  termsandconditions: ['Terms and conditions', '<p>Prices include tax. All profit goes to the community.</p>'],
  registerasvendor: ['Become a vendor', '<p>Tell the front office what you would like to sell.</p>'],
  vendorlist: [
    'Vendors',
    cards({ 'Tall Oak Sports': 'Clothing', 'Blue Kettle': 'Tea and cake', 'Wheel and Wind': 'Bicycles' }),
  ],
};

function shown(path: string, [title, body]: readonly [string, string]) {
  return route('GET', DEMO_STORE.slice(1) + path.replace(/\/$/, ''), {
    anonymous: true,
    async handle(work, { query }) {
      if (!work.server.settings.demoContent) throw notFound();
      const customer = await storeCustomer(work, query['token']);
      const greeting = customer ? `Signed in as ${escapeMarkup(`${customer.f_name} ${customer.l_name}`)}. ` : '';
      return new PageReply(`<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title>
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>
  body { margin: 0; padding: 0.5rem 1.25rem; background: #fff; color: #1d2430; font: 1rem/1.5 system-ui, sans-serif }
  small { color: #566070 }
  ul { display: grid; grid-template-columns: repeat(auto-fill, minmax(9rem, 1fr)); gap: 1rem; padding: 0 }
  li { display: grid; padding: 1rem; border-radius: 0.75rem; background: #eef2f7 }
  @media (prefers-color-scheme: dark) {
    body { background: #171b21; color: #e6e9ee }
    small { color: #a3adba }
    li { background: #262d37 }
  }
</style>
<main><h1>${title}</h1><p><small>${greeting}This store belongs to the demo content. Nothing is sold.</small></p>${body}</main></html>`);
    },
  });
}

export default [
  ...[...STORE_PAGES].map(([key, { path }]) => shown(path, CONTENTS[key]!)),
  shown('/vendor-dashboard/', ['This month', cards({ Orders: '42', Sales: '918.50', Returns: '1' })]),

  seed('demo store', 22, async ({ work: { records } }) => {
    const options = await records.find(configOption, {
      all: [{ path: 'configoption_name', is: STORE_OPTION }, { not: { path: 'enterprise.enterprise_id', is: 0 } }],
    });
    for (const { _id, configoption_json } of options) {
      const { estoreConfigOptions: first } = configoption_json as unknown as StoreSettings;
      const estoreConfigOptions = { ...first, vorlan_estore: true, vorlan_estore_url: DEMO_STORE };
      await records.update(configOption, _id, { configoption_json: { estoreConfigOptions } });
    }
  }),
];
