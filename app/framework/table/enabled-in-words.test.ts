/*
 * Checks which lines have the flag behind their label put into words and which stay as they are.
 */
import { expect, test } from 'vitest';
import { enabledInWords } from './enabled-in-words.ts';

// "It is true" lacks the label and its colon.
test.each([
  ['Enabled: true', 'Enabled', 'Enabled: Yes'],
  ['Ridge Enabled: ', 'Enabled', 'Ridge Enabled: No'],
  ['Enabled: false', 'Enabled', 'Enabled: false'],
  ['Está activo: true', 'Está activo', 'Está activo: Yes'],
  ['It is true', 'Enabled', 'It is true'],
])('%s under the label %s reads %s', (line, label, text) => expect(enabledInWords(line, label)).toBe(text));
