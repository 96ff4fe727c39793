import createPurifier from 'dompurify';
import { JSDOM } from 'jsdom';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';
import { showsTooMuch } from '../files/drawing-size.ts';
import { pictureTooLarge } from '../http/refusal.ts';
import { answerTasks } from '../threads/answer-tasks.ts';

const purifier = createPurifier(new JSDOM('').window as unknown as Parameters<typeof createPurifier>[0]);
purifier.addHook('afterSanitizeAttributes', (element) => {
  for (const name of ['src', 'style']) if (showsTooMuch(element.getAttribute(name) ?? '')) throw pictureTooLarge();
});
answerTasks((texts: readonly string[]) => texts.map((markup) => purifier.sanitize(markup, HARMLESS_MARKUP)));
