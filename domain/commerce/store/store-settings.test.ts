import { expect, it } from 'vitest';
import { keepsAddress, storePage, storePageAddress, webAddress } from './store-settings.ts';

it.for([
  ['shop.example.org/ridge', 'https://shop.example.org/ridge'],
  ['shop.example.org:8443', 'https://shop.example.org:8443/'],
  [' HTTP://shop.example.org ', 'http://shop.example.org/'],
  ['javascript:alert(1)//https://', undefined],
  ['java\nscript:alert(1)', undefined],
  ['data:text/html,hello', undefined],
  ['/users/users/list', undefined],
  ['', undefined],
])('opens %j as %s', ([stored, address]) => expect(webAddress(stored)).toBe(address));

it.for([
  ['shippingpolicy', undefined, 'https://shop.example.org/ridge/shipping-policy/'],
  ['CATALOG', { theme: 'a b', token: 't&' }, 'https://shop.example.org/ridge/?theme=a+b&token=t%26'],
  ['constructor', undefined, 'https://shop.example.org/ridge/'],
] as const)('finds the page %s below the store', ([key, query, address]) =>
  expect(storePageAddress('https://shop.example.org/ridge/', storePage(key), query)).toBe(address),
);

it.for([
  ['shop.example.org', true],
  ['/demostore', true],
  ['http://shop.example.org', false],
  ['', false],
] as const)('whether the address "%s" of the chosen store is locked: %s', ([address, isLocked]) => {
  const estoreConfigOptions = { enterprise_estore: true, enterprise_estore_url: address };
  expect(keepsAddress({ estoreConfigOptions }, 'enterprise_estore')).toBe(isLocked);
});
