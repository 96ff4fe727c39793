/*
 * Checks how a drop-down finds its options by text and by id, and which files a file field takes.
 * All cases call plain functions with small literals, so no component is set up.
 */
import { describe, expect, it } from 'vitest';
import { isAccepted } from './accepted-file.ts';
import { optionOf, optionsWith, sameId } from './option.ts';

/**
 * The index serves as ID, so the expected lists below are places in this array.
 */
const options = ['Österreich', 'Costa Rica', 'Estonia', 'Republic of Estania'].map((NAME, i) => ({ ID: i, NAME }));

describe('the options of a drop-down', () => {
  it('are found by a part of the name, those that begin with it first', () => {
    const found = (text: string) => optionsWith(options, text).map(({ ID }) => ID);
    expect(found('osterr')).toEqual([0]);
    // The blank is trimmed and case ignored. "Estonia" begins with the text, while "Republic of
    // Estania" only holds it and so comes second.
    expect(found(' EST')).toEqual([2, 3]);
    expect(found('')).toEqual([0, 1, 2, 3]);
  });
  it('are found by the English name of a lookup code too', () => {
    const codes = [{ ID: 1, NAME: 'संयुक्त राज्य', lookup_name: 'UNITED_STATES' }];
    expect([optionsWith(codes, 'united s'), optionsWith(codes, 'संयु')]).toEqual([codes, codes]);
  });
  it('have ids that are texts or numbers; zero is an id, nothing is none', () => {
    expect(optionOf(options, '0')).toBe(options[0]);
    // Two blank ids are not the same, or an option without an id would match a field without a
    // value.
    expect([sameId(7, '7'), sameId('', ''), sameId(undefined, undefined), sameId(0, '')]).toEqual([
      true,
      false,
      false,
      false,
    ]);
  });
});

describe('a file field', () => {
  // An extension counts only behind a dot, so "notapng" is refused.
  it.each([
    ['a.PNG', '', 'png, jpg', true],
    ['a.exe', 'application/x-msdownload', 'png, jpg', false],
    ['report', 'application/vnd.oasis.opendocument.text', 'pdf, vnd.oasis.opendocument.text', true],
    ['a.webm', 'video/webm', 'video/*', true],
    ['anything', '', undefined, true],
    ['notapng', '', 'png', false],
  ])('asked for %s (%s) among "%s" says %s', (name, type, types, taken) =>
    expect(isAccepted({ name, type }, types)).toBe(taken),
  );
});
