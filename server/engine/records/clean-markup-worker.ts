import createPurifier from 'dompurify';
import { JSDOM } from 'jsdom';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';
import { answerTasks } from '../threads/answer-tasks.ts';

const purifier = createPurifier(new JSDOM('').window as unknown as Parameters<typeof createPurifier>[0]);
answerTasks((texts: readonly string[]) => texts.map((markup) => purifier.sanitize(markup, HARMLESS_MARKUP)));
