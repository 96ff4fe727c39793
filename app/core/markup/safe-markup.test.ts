import { expect, test } from 'vitest';
import { enterpriseCell, linkCell } from '../../framework/table/link-cell.ts';
import { safeMarkup, SWITCH_ENTERPRISE } from './safe-markup.ts';

const linkOf = (markup: string) => {
  const place = document.createElement('div');
  place.innerHTML = safeMarkup(markup, 'cell');
  return place.querySelector('a')!;
};

test('links of lists keep what they need, whatever stands in the names', () => {
  const name = `"O'Neil" <img src=x onerror=alert(1)> & Sons`;
  const link = linkOf(
    linkCell(name, 'name"5', '/crm/5/view', { default_view: 'LIST "1"', selectedMenuId: '', selectedSubMenuId: 3 }),
  );
  expect([link.textContent, link.id, link.className]).toEqual([name, 'name"5', 'enable']);
  expect(link.getAttribute('href')).toBe('/crm/5/view?default_view=LIST+%221%22&selectedSubMenuId=3');
  expect(linkOf(linkCell('A', 'b', '/c', {})).getAttribute('href')).toBe('/c');

  const enterprise = { enterprise_id: 4, enterprise_name: 'ftp:"x" > y' };
  expect(JSON.parse(linkOf(enterpriseCell('B', 'b', enterprise)).getAttribute(SWITCH_ENTERPRISE)!)).toEqual(enterprise);
});

test.each([
  ['<a href="javascript:alert(1)" onclick="alert(1)" style="position:fixed" id="x">go</a>', '<a id="x">go</a>'],
  ['<span class="late" id="y" title="z">3</span><script>alert(1)</script>', '<span class="late">3</span>'],
  ['<img src="https://example.org/x.png"><form>a</form>', 'a'],
])('a cell %s shows %s', (markup, shown) => expect(safeMarkup(markup, 'cell')).toBe(shown));

test('texts keep their formats and pictures', () => {
  expect(safeMarkup('<p title="a"><img src="/a.png" onerror="alert(1)"><b>c</b><iframe></iframe></p>')).toBe(
    '<p title="a"><img src="/a.png"><b>c</b></p>',
  );
});

test('styles that would keep the page busy are left out', () => {
  const shadows = Array(20).fill('0 0 9px red').join();
  expect(safeMarkup(`<p style="color: red; filter: blur(9px); text-shadow: ${shadows}">a</p>`)).toBe(
    '<p style="color: red;">a</p>',
  );
});
