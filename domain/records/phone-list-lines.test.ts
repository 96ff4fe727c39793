import { expect, test } from 'vitest';
import { drawPhoneLines, lineMarkup } from './phone-list-lines.ts';

test.each([
  ['Ridge', '(~)', true, '<span class="fs-13 ellipsis">Ridge</span>'],
  [
    'a(~)b(~) c ',
    '(~)',
    false,
    '<span class="fs-11 ellipsis-33">a</span><span class="fs-11 ellipsis-33 text-center">b</span><span class="fs-11 ellipsis-33 text-end">c</span>',
  ],
  ['only(~) ', '(~)', false, '<span class="fs-11 ellipsis">only</span>'],
  ['(~)', '(~)', false, '<span class="fs-11 ellipsis"></span>'],
  ['Enabled: true and true', undefined, false, '<span class="fs-11 ellipsis">Enabled: Yes and Yes</span>'],
  [
    'Until 18-Mar-2027, 1-2-27, R-12-34-56-7 & मार्च',
    undefined,
    false,
    '<span class="fs-11 ellipsis">Until <span class="date">18-Mar-2027</span>, <span class="date">1-2-27</span>, R-12-34-56-7 &amp; मार्च</span>',
  ],
  ['03-मार्च-2027', undefined, false, '<span class="fs-11 ellipsis"><span class="date">03-मार्च-2027</span></span>'],
  ['28-दिस॰-2026', undefined, false, '<span class="fs-11 ellipsis"><span class="date">28-दिस॰-2026</span></span>'],
  [
    '28-Dec-2026 08:30 – 30-Dec-2026 06:30 IST, 28/12/2026 9:05 PM, Dec 3, 2026, v1.2.34',
    undefined,
    false,
    '<span class="fs-11 ellipsis"><span class="moment"><span class="date">28-Dec-2026</span> <span class="date">08:30 –</span></span> <span class="moment"><span class="date">30-Dec-2026</span> <span class="date">06:30 IST</span></span>, <span class="moment"><span class="date">28/12/2026</span> <span class="date">9:05 PM</span></span>, <span class="date">Dec 3, 2026</span>, v1.2.34</span>',
  ],
  ['Enabled:', undefined, false, '<span class="fs-11 ellipsis">Enabled: No</span>'],
  ['Enabled: false', undefined, false, '<span class="fs-11 ellipsis">Enabled: false</span>'],
  [
    '<img src=x onerror=alert(1)>',
    undefined,
    true,
    '<span class="fs-13 ellipsis">&lt;img src=x onerror=alert(1)&gt;</span>',
  ],
])('the line %s', (line, separator, isFirst, markup) => expect(lineMarkup(line, separator, isFirst)).toBe(markup));

test('drawing records again gives the same markup, and records without lines are left alone', () => {
  const records = [{ mobile_display_data: ['one(~)two', ''], listViewAlignmentSeperator: '(~)' }, {}];
  const first = structuredClone(drawPhoneLines(records)[0]!.mobile_display_data);
  expect(drawPhoneLines(records)[0]!.mobile_display_data).toEqual(first);
  expect(records[1]).toEqual({});
});
