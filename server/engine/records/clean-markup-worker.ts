import { parentPort } from 'node:worker_threads';
import createPurifier from 'dompurify';
import { JSDOM } from 'jsdom';
import { HARMLESS_MARKUP } from '../../../domain/records/harmless-markup.ts';

const purifier = createPurifier(new JSDOM('').window as unknown as Parameters<typeof createPurifier>[0]);
parentPort!.on('message', (markup: string) => parentPort!.postMessage(purifier.sanitize(markup, HARMLESS_MARKUP)));
parentPort!.postMessage('ready');
