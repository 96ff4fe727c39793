/*
 * Checks `storedMarkup` with pairs of markup and result: empty elements vanish, an image counts as
 * content, and escaped tags stay text.
 */
import { expect, test } from 'vitest';
import { storedMarkup } from './editor-markup.ts';

test.each([
  ['<p></p>', ''],
  ['<h2>&nbsp;</h2><ul><li></li></ul>', ''],
  ['<p><img src="/a.png"></p>', '<p><img src="/a.png"></p>'],
  ['<p>Lines&nbsp;can&nbsp;&nbsp;break</p>', '<p>Lines can&nbsp; break</p>'],
  ['<p>a</p><p></p><p>&lt;b&gt;</p>', '<p>a</p><p><br></p><p>&lt;b&gt;</p>'],
])('%s is stored as "%s"', (markup, stored) => expect(storedMarkup(markup)).toBe(stored));
