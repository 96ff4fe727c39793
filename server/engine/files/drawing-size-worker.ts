/*
 * Answers for each path whether the drawing there is light enough to draw.
 */
import { readFileSync } from 'node:fs';
import { answerTasks } from '../threads/answer-tasks.ts';
import { isTooMuchToDraw } from './drawing-size.ts';

answerTasks((path: string) => !isTooMuchToDraw(readFileSync(path)));
